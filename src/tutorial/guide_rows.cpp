/*
 * Keeps the rows of the tables `guide` and `story` in memory, keyed by id. guideRows() and
 * storyRows() each own one Table, whose first lookup reads all ids at once; later ones just search
 * the map. An unknown id gives an empty GuideRows, so its at() finds nothing and no error is
 * raised.
 */
#include "tutorial/guide_rows.h"

#include <map>
#include <stdexcept>

#include "core/log.h"
#include "foundation/data/global_data.h"

namespace {

// A faulty script costs only itself: the row stays with an empty script, so the rows behind it
// keep their places.
GuideScript scriptOf(const Value& row, std::size_t place, const std::string& where)
{
    try {
        return readGuideScript(row["script"].at(place).text());
    } catch (const std::runtime_error& refused) {
        logging::write(where + ", row " + std::to_string(place) + ": " + refused.what());
        return {};
    }
}

GuideRows readRows(const Value& row, const std::string& where)
{
    GuideRows read{.steps = int(row["step"].size())};
    // The column `type` decides how many rows there are; the other columns are read at the same
    // places.
    for (std::size_t place = 1; place <= row["type"].size(); ++place)
        read.rows.push_back({row["type"].at(place).integer(), row["npc"].at(place).text(),
            row["Icon"].at(place).text(), row["desc"].at(place).text(), scriptOf(row, place, where)});
    return read;
}

// Read whole when it is first needed, so that the log names every fault at once; anew when the tables have
// been loaded again.
class Table {
public:
    Table(const Value& table, std::string title)
        : source(table)
        , name(std::move(title))
    {
    }

    const GuideRows& operator[](const std::string& id)
    {
        static const GuideRows nothing;
        if (!source.is(read))
            readAll();
        const auto found = byId.find(id);
        return found == byId.end() ? nothing : found->second;
    }

private:
    void readAll()
    {
        read = source;
        // This destroys the rows handed out before, so a reference from guideRows() or storyRows()
        // mustn't be kept across a reload.
        byId.clear();
        for (const auto& [id, row] : source.fields())
            byId[std::string(id)] = readRows(row, name + ' ' + std::string(id));
    }

    const Value& source;
    const std::string name;
    Value read;
    std::map<std::string, GuideRows> byId;
};

}

const GuideRow* GuideRows::at(int place) const
{
    // With three rows, 1 gives rows[0] and 3 gives rows[2]; 0 and 4 give nullptr.
    return place >= 1 && place <= int(rows.size()) ? &rows[std::size_t(place) - 1] : nullptr;
}

const GuideRows& guideRows(int section)
{
    static Table& table = *new Table(global_data::guide, "guide");
    return table[std::to_string(section)];
}

const GuideRows& storyRows(const Value& story)
{
    static Table& table = *new Table(global_data::story, "story");
    return table[story.text()];
}
