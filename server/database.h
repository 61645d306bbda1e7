// The file in which a world outlives its server: a row for each owner and package. What is written together
// is there whole or not at all, whenever the server or its machine stops.
#pragma once

#include <memory>
#include <string>
#include <vector>

struct sqlite3;

namespace server {

class Database {
public:
    // Begins the file when there is none. Only its owner can read it, and only one server at a time. All
    // calls throw std::runtime_error when they can't do their work.
    explicit Database(const std::string& file);

    struct Row {
        std::string owner, package;
        std::string content; // none: the row goes
    };
    std::vector<Row> rows() const; // in the order in which they were first written
    void write(const std::vector<Row>& rows) const;

private:
    using Connection = std::unique_ptr<sqlite3, int (*)(sqlite3*)>;
    void run(const char* command) const;

    const std::string name;
    Connection connection;
};

}
