#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <string>

struct sqlite3;
struct sqlite3_stmt;

namespace engine {
struct DatabaseError : std::runtime_error {
  DatabaseError(const std::string& text, int code) : std::runtime_error(text), code(code) {}
  bool IsDamage() const;  // of the file; anything else may be gone at the next try
  int code;
};

// SQLite with errors as exceptions. Values always go in as parameters, never into the text of a statement.
class Statement {
 public:
  Statement(sqlite3* database, const char* sql);
  bool Step();  // false after the last row
  bool IsInteger(int column) const;
  bool IsReal(int column) const;
  int64_t Integer(int column) const;
  double Real(int column) const;
  std::string Text(int column) const;

  template <class... A>
  Statement& Bind(const A&... arguments) {
    Reset();
    int i = 0;
    (BindOne(++i, arguments), ...);
    return *this;
  }
  template <class... A>
  void Run(const A&... arguments) {
    Bind(arguments...);
    while (Step()) {
    }
  }

 private:
  void Reset();
  void BindOne(int at, int64_t value);
  void BindOne(int at, int value) { BindOne(at, int64_t{value}); }
  void BindOne(int at, double value);
  void BindOne(int at, const std::string& value);
  void Check(int code);

  sqlite3* database;
  std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement;
};

// Its files can be read by their owner only.
class Database {
 public:
  explicit Database(const std::filesystem::path& file);  // ":memory:" for one that is gone afterwards
  Statement Prepare(const char* sql) { return {database.get(), sql}; }
  template <class... A>
  void Run(const char* sql, const A&... arguments) {
    Prepare(sql).Run(arguments...);
  }
  void CopyTo(const std::filesystem::path& file);

 private:
  std::unique_ptr<sqlite3, int (*)(sqlite3*)> database;
};

// Makes room for a new database where a damaged one was; its remains are kept as FILE.damaged.
void SetDatabaseAside(const std::filesystem::path& file);

// All or nothing: undone unless it is committed.
class Transaction {
 public:
  explicit Transaction(Database& database) : database(database) { database.Run("BEGIN IMMEDIATE"); }
  Transaction(const Transaction&) = delete;
  ~Transaction();
  void Commit();

 private:
  Database& database;
  bool open = true;
};
}
