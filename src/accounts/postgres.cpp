#include "accounts/postgres.hpp"

#include <fmt/format.h>
#include <postgresql/libpq-fe.h>

#include <deque>
#include <map>
#include <optional>
#include <set>

using engine::DatabaseError;

namespace {
using Result = std::unique_ptr<PGresult, void (*)(PGresult*)>;
using Values = std::vector<std::string>;

void RefusePassword(const std::string& address) {
  const std::unique_ptr<PQconninfoOption, void (*)(PQconninfoOption*)> options(
      PQconninfoParse(address.c_str(), nullptr), PQconninfoFree);
  if (!options)
    throw DatabaseError("this is no address of a database: postgresql://USER@HOST/NAME", DatabaseError::Other);
  for (auto* option = options.get(); option->keyword; ++option)
    if (option->keyword == std::string("password") && option->val)
      throw DatabaseError("everybody on this machine can read a password there: write it into ~/.pgpass",
                          DatabaseError::Other);
}
PGconn* Connect(const std::string& address) {
  // A server or a network that hangs holds nobody up for long. What the address says of it counts.
  static constexpr const char* names[] = {"connect_timeout", "keepalives_idle", "tcp_user_timeout",
                                          "client_encoding", "dbname",          nullptr};
  const char* const values[] = {"5", "10", "10000", "UTF8", address.c_str(), nullptr};
  return PQconnectdbParams(names, values, 1);
}

// What brings no rows waits for the next question, or for the end of its transaction, and goes out with it: most
// requests need one way there and back, or two.
class Connection {
 public:
  explicit Connection(const std::string& address) : link(Connect(address), PQfinish) {
    if (PQstatus(link.get()) != CONNECTION_OK) throw DatabaseError(PQerrorMessage(link.get()), DatabaseError::Lost);
    PQsetNoticeProcessor(
        link.get(), [](void*, const char*) {}, nullptr);
    PQenterPipelineMode(link.get());
    // Small tables would be read whole, and whoever does is overtaken by everybody who writes there.
    for (auto* setting : {"idle_in_transaction_session_timeout = '10s'", "enable_seqscan = off",
                          "enable_bitmapscan = off", "jit = off", "plan_cache_mode = force_generic_plan"})
      waiting.push_back({fmt::format("SET {}", setting), {}});
  }
  void Begin() {
    waiting.push_back({"BEGIN ISOLATION LEVEL SERIALIZABLE", {}});
    isInTransaction = true;
    changesBefore = changes;
  }
  void Commit() {
    isInTransaction = false;
    // What was only read is answered at once, whatever becomes of this.
    if (changes == changesBefore) {
      waiting.clear();
      return Send("COMMIT", {});
    }
    const auto result = Ask("COMMIT", {});
    // What a statement that failed has undone can't be committed.
    if (PQcmdStatus(result.get()) != std::string("COMMIT"))
      throw DatabaseError("a statement had failed before", DatabaseError::Other);
  }
  void Rollback() {
    isInTransaction = false;
    waiting.clear();
    if (PQtransactionStatus(link.get()) != PQTRANS_IDLE) Ask("ROLLBACK", {});
  }
  void Tell(const std::string& sql, Values values) {
    const auto begins = [&](const char* word) { return sql.starts_with(word); };
    if (begins("RELEASE") && !waiting.empty() && waiting.back().sql.starts_with("SAVEPOINT")) return waiting.pop_back();
    changes += !begins("SAVEPOINT") && !begins("RELEASE") && !begins("ROLLBACK");
    constexpr size_t most = 100;  // more might fill the line in both directions
    if (!isInTransaction || waiting.size() >= most) return void(Ask(sql, std::move(values)));
    waiting.push_back({sql, std::move(values)});
  }
  Result Ask(const std::string& sql, Values values) {
    Send(sql, std::move(values));
    while (sent.size() > 1) try {
        Answer();
      } catch (const DatabaseError& error) {  // the end of what was only read
        if (error.kind == DatabaseError::Lost) throw;
      }
    return Answer();
  }
  int64_t changes = 0;

 private:
  struct Wish {
    std::string sql;
    Values values;
  };
  // "?" is the next value, "?1" the first one.
  static std::string Numbered(const std::string& sql) {
    std::string text;
    int count = 0;
    for (size_t i = 0; i < sql.size(); ++i)
      if (sql[i] != '?')
        text += sql[i];
      else if (i + 1 < sql.size() && std::isdigit(sql[i + 1]))
        text += '$';
      else
        text += fmt::format("${}", ++count);
    return text;
  }
  void Send(const std::string& sql, Values values) {
    waiting.push_back({sql, std::move(values)});
    auto& fresh = sent.emplace_back();
    for (auto& wish : std::exchange(waiting, {})) {
      auto& name = prepared[wish.sql];
      if (name.empty()) {
        name = std::to_string(++names);
        fresh.push_back(wish.sql);
        Check(PQsendPrepare(link.get(), name.c_str(), Numbered(wish.sql).c_str(), 0, nullptr));
      }
      std::vector<const char*> texts;
      for (auto& value : wish.values) texts.push_back(value.c_str());
      Check(PQsendQueryPrepared(link.get(), name.c_str(), int(texts.size()), texts.data(), nullptr, nullptr, 0));
    }
    Check(PQpipelineSync(link.get()));
  }
  void Check(bool isSound) const {
    if (!isSound) throw DatabaseError(PQerrorMessage(link.get()), DatabaseError::Lost);
  }
  // After the first error the server skips the rest, and what it would have prepared.
  Result Answer() {
    const auto fresh = std::move(sent.front());
    sent.pop_front();
    Result last(nullptr, PQclear);
    std::optional<DatabaseError> error;
    for (int pauses = 0;;) {  // one after each statement
      Result next(PQgetResult(link.get()), PQclear);
      Check(PQstatus(link.get()) == CONNECTION_OK && (pauses = next ? 0 : pauses + 1) < 2);
      const auto status = PQresultStatus(next.get());
      if (status == PGRES_PIPELINE_SYNC) break;
      if (status == PGRES_COMMAND_OK || status == PGRES_TUPLES_OK)
        last = std::move(next);
      else if (next && status != PGRES_PIPELINE_ABORTED && !error)
        error = ErrorOf(next.get());
      if (error && error->kind == DatabaseError::Lost) throw *error;
    }
    if (!error) return last;
    for (auto& sql : fresh) prepared.erase(sql);
    throw *error;
  }
  DatabaseError ErrorOf(const PGresult* result) const {
    const auto field = [&](int name) {
      const char* text = PQresultErrorField(result, name);
      return std::string(text ? text : "");
    };
    // The same was written by others, or the same tables made, or too much at once to watch for that.
    static const std::set<std::string> overtaken{"40001", "40P01", "23505", "42P07", "42701", "53200"};
    const auto kind = field(PG_DIAG_SEVERITY_NONLOCALIZED) != "ERROR" ? DatabaseError::Lost
                      : overtaken.contains(field(PG_DIAG_SQLSTATE))   ? DatabaseError::Overtaken
                                                                      : DatabaseError::Other;
    return {PQresultErrorMessage(result), kind};
  }

  std::unique_ptr<PGconn, void (*)(PGconn*)> link;
  bool isInTransaction = false;
  int64_t changesBefore = 0;
  std::vector<Wish> waiting;
  std::deque<std::vector<std::string>> sent;    // what isn't answered yet: the new texts in it
  std::map<std::string, std::string> prepared;  // their names by their texts
  int names = 0;
};

bool BringsRows(const std::string& sql) {
  return sql.starts_with("SELECT") || (sql.starts_with("WITH") && sql.find("INSERT") == sql.npos);
}

class PostgresCursor : public engine::Cursor {
 public:
  PostgresCursor(Connection& connection, const char* sql) : connection(connection), sql(sql) {}
  void Reset() override { result.reset(), values.clear(); }
  void Bind(int at, int64_t value) override { Bind(at, std::to_string(value)); }
  void Bind(int at, double value) override { Bind(at, fmt::format("{}", value)); }
  void Bind(int, const std::string& value) override {
    auto& kept = values.emplace_back();
    for (const char c : value) c ? kept += c : kept += "\uFFFD";  // no text here holds a zero
  }
  bool Step() override {
    if (!result && !BringsRows(sql)) return connection.Tell(sql, values), false;
    if (!result) result = connection.Ask(sql, values), row = -1;
    if (++row < PQntuples(result.get())) return true;
    result.reset();
    return false;
  }
  bool IsInteger(int column) const override { return PQftype(result.get(), column) == 20; }
  bool IsReal(int column) const override { return PQftype(result.get(), column) == 701; }
  int64_t Integer(int column) const override { return std::atoll(Text(column).c_str()); }
  double Real(int column) const override { return std::atof(Text(column).c_str()); }
  std::string Text(int column) const override {
    const char* text = PQgetvalue(result.get(), row, column);
    return text ? text : "";  // without a row, as SQLite has it
  }

 private:
  Connection& connection;
  const std::string sql;
  Values values;
  Result result{nullptr, PQclear};
  int row = 0;
};

class Postgres : public engine::Database {
 public:
  explicit Postgres(const std::string& address) : connection(address) {
    auto order = Prepare("SELECT 'a' < 'B' OR current_setting('server_encoding') != 'UTF8'");
    if (order.Step() && order.Text(0) == "t")
      throw DatabaseError(
          "texts must be UTF-8 in the order of their bytes: createdb --template template0 --locale C --encoding UTF8",
          DatabaseError::Other);
  }
  engine::Statement Prepare(const char* sql) override {
    return engine::Statement(std::make_unique<PostgresCursor>(connection, sql));
  }
  void Begin() override { connection.Begin(); }
  void Commit() override { connection.Commit(); }
  void Rollback() override { connection.Rollback(); }
  int64_t Changes() override { return connection.changes; }
  std::vector<std::string> TablesWith(const std::string& column) override {
    std::vector<std::string> tables;
    auto rows = Prepare(
        "SELECT relname FROM pg_class JOIN pg_attribute ON attrelid = pg_class.oid WHERE relkind = 'r' AND "
        "relnamespace = current_schema()::regnamespace AND attname = ?");
    for (rows.Bind(column); rows.Step();) tables.push_back(rows.Text(0));
    return tables;
  }

 private:
  Connection connection;
};
}

std::unique_ptr<engine::Database> OpenPostgres(const std::string& address) {
  RefusePassword(address);
  return std::make_unique<Postgres>(address);
}
