// The files that tools are given. What can't be read is thrown with its name.
#pragma once

#include <array>
#include <optional>
#include <stdexcept>
#include <string>

#include "core/datafile.h"
#include "core/files.h"
#include "core/json.h"
#include "match/simulation/tables.h"

inline std::string readText(const std::string& path)
{
    std::optional<std::string> text = files::readExact(path);
    if (!text)
        throw std::runtime_error(path + ": cannot be read");
    return *std::move(text);
}

// What describes a match to the simulation, by itself or within what match_input prints.
inline std::string readMatchInput(const std::string& path)
{
    const std::string text = readText(path);
    const Value printed = json::parse(text).value.value_or(Value());
    return printed.has("simulated") ? printed["simulated"].text() : text;
}

// Tables may be plain JSON or as the game stores them.
inline Value readJson(const std::string& path)
{
    const std::string text = readText(path);
    json::Parsed parsed = json::parse(datafile::unpack(text).value_or(text));
    if (!parsed.value)
        throw std::runtime_error(path + ": " + parsed.error);
    return *std::move(parsed.value);
}

// Those that decide matches.
inline std::array<Value, simulation::tableNames.size()> readMatchTables(const std::string& folder)
{
    std::array<Value, simulation::tableNames.size()> tables;
    for (std::size_t i = 0; i < tables.size(); ++i)
        tables[i] = readJson(folder + "/" + std::string(simulation::tableNames[i]));
    return tables;
}

// For tools that are called like "box_score --tables DIR FILE".
struct TablesAndFile {
    std::string tables;
    std::string file;

    TablesAndFile(int count, char** arguments)
    {
        for (int i = 1; i < count; ++i) {
            const std::string word = arguments[i];
            if (word == "--tables" && i + 1 < count)
                tables = arguments[++i];
            else if (word.starts_with("-") || !file.empty())
                throw std::runtime_error(word + ": unexpected");
            else
                file = word;
        }
        if (tables.empty() || file.empty())
            throw std::runtime_error("usage: " + std::string(arguments[0]) + " --tables DIR FILE.json");
    }
};
