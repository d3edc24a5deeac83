#include "accounts/postgres.hpp"

#include <fmt/format.h>
#include <postgresql/libpq-fe.h>

#include <map>
#include <set>

using engine::DatabaseError;

namespace {
using Result = std::unique_ptr<PGresult, void (*)(PGresult*)>;

class Connection {
 public:
  // A service or a network that hangs holds nobody up for long.
  explicit Connection(const std::string& where)
      : link(PQconnectdb((where + " connect_timeout=5 keepalives_idle=10 tcp_user_timeout=10000").c_str()), PQfinish) {
    if (PQstatus(link.get()) != CONNECTION_OK) throw DatabaseError(PQerrorMessage(link.get()), DatabaseError::Lost);
    PQsetNoticeProcessor(
        link.get(), [](void*, const char*) {}, nullptr);
    // Small tables would be read whole, and whoever does is overtaken by everybody who writes there.
    for (auto* setting : {"idle_in_transaction_session_timeout = '10s'", "enable_seqscan = off", "jit = off"})
      Run(fmt::format("SET {}", setting), {});
  }
  Result Run(const std::string& sql, const std::vector<std::string>& values) {
    const auto [known, isNew] = prepared.try_emplace(sql, std::to_string(prepared.size()));
    if (isNew) try {
        Check(PQprepare(link.get(), known->second.c_str(), Numbered(sql).c_str(), 0, nullptr));
      } catch (const DatabaseError&) {
        prepared.erase(known);
        throw;
      }
    std::vector<const char*> texts;
    for (auto& value : values) texts.push_back(value.c_str());
    auto result =
        Check(PQexecPrepared(link.get(), known->second.c_str(), int(texts.size()), texts.data(), nullptr, nullptr, 0));
    // What a statement that failed has undone can't be committed.
    if (sql == "COMMIT" && PQcmdStatus(result.get()) != sql)
      throw DatabaseError("a statement had failed before", DatabaseError::Other);
    if (PQresultStatus(result.get()) == PGRES_COMMAND_OK) changes += std::atoi(PQcmdTuples(result.get()));
    return result;
  }
  int64_t changes = 0;

 private:
  static std::string Numbered(const std::string& sql) {
    std::string text;
    int count = 0;
    for (const char c : sql) c == '?' ? text += fmt::format("${}", ++count) : text += c;
    return text;
  }
  Result Check(PGresult* result) {
    Result held(result, PQclear);
    const auto status = PQresultStatus(result);
    if (status == PGRES_COMMAND_OK || status == PGRES_TUPLES_OK) return held;
    const auto field = [&](int name) {
      const char* text = PQresultErrorField(result, name);
      return std::string(text ? text : "");
    };
    // The same was written by others, or the same tables made.
    static const std::set<std::string> overtaken{"40001", "40P01", "23505", "42P07"};
    const auto kind = field(PG_DIAG_SEVERITY_NONLOCALIZED) != "ERROR" ? DatabaseError::Lost
                      : overtaken.contains(field(PG_DIAG_SQLSTATE))   ? DatabaseError::Overtaken
                                                                      : DatabaseError::Other;
    throw DatabaseError(PQerrorMessage(link.get()), kind);
  }
  std::unique_ptr<PGconn, void (*)(PGconn*)> link;
  std::map<std::string, std::string> prepared;  // their names by their texts
};

class PostgresCursor : public engine::Cursor {
 public:
  PostgresCursor(Connection& connection, const char* sql) : connection(connection), sql(sql) {}
  void Reset() override { result.reset(), values.clear(); }
  void Bind(int at, int64_t value) override { Bind(at, std::to_string(value)); }
  void Bind(int at, double value) override { Bind(at, fmt::format("{}", value)); }
  void Bind(int, const std::string& value) override {
    if (value.find('\0') != value.npos)
      throw DatabaseError("PostgreSQL keeps no text with a zero", DatabaseError::Other);
    values.push_back(value);
  }
  bool Step() override {
    if (!result) result = connection.Run(sql, values), row = -1;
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
  std::vector<std::string> values;
  Result result{nullptr, PQclear};
  int row = 0;
};

class Postgres : public engine::Database {
 public:
  explicit Postgres(const std::string& where) : connection(where) {
    auto order = Prepare("SELECT 'a' < 'B'");
    if (order.Step() && order.Text(0) == "t")
      throw DatabaseError("texts must be in the order of their bytes: createdb --template template0 --locale C",
                          DatabaseError::Other);
  }
  engine::Statement Prepare(const char* sql) override {
    return engine::Statement(std::make_unique<PostgresCursor>(connection, sql));
  }
  void Begin() override { Run("BEGIN ISOLATION LEVEL SERIALIZABLE"); }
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

std::unique_ptr<engine::Database> OpenPostgres(const std::filesystem::path& where) {
  if (!where.string().starts_with("host=")) return nullptr;
  return std::make_unique<Postgres>(where);
}
