/*
 * Brings changed start data into records that play has already altered. It walks the old, the new
 * and the filled-in start data in step with the records and writes copies of the filled-in values
 * straight into them. `addTo` and `addToList` take one level, and `addInside` decides whether to
 * go deeper through `addTo` or to note the path in `leftOut`, which `renew` hands back at the end.
 */
#include "server/renewal.h"

#include <algorithm>

namespace server {

namespace {

using Kind = Value::Kind;

class Renewal {
public:
    explicit Renewal(bool follow)
        : follows(follow)
    {
    }

    void addTo(const Value& own, const StartData& start, const std::string& path)
    {
        if (start.now.kind() == Kind::list)
            return addToList(own, start, path);
        for (const auto& [name, value] : start.now.fields()) {
            const std::string field(name);
            const StartData part{start.before[field], value, start.filled[field]};
            if (!own.has(field)) {
                if (!start.before.has(field)) // or else play has removed it
                    own.set(field, part.filled.copy());
            } else if (part.before != part.now && !follow(own, field, part))
                addInside(own[field], part, path + field);
        }
    }

    std::vector<std::string> leftOut;

private:
    // Replaces the value only if it still equals the old start value, so what play has changed
    // stays. False leaves the decision to `addInside`.
    bool follow(const Value& own, const std::string& field, const StartData& part) const
    {
        if (!follows || own[field] != part.before)
            return false;
        own.set(field, part.filled.copy());
        return true;
    }

    void addInside(const Value& own, const StartData& start, const std::string& path)
    {
        const auto holdsValues = [](Kind kind) { return kind == Kind::record || kind == Kind::list; };
        const bool isSameKind = own.kind() == start.now.kind() || own.empty(); // what is empty becomes either
        // A record can't be merged into a filled list or the other way round. For such a pair, or
        // when one side is a plain value, the path is noted if `follows` is set and the records
        // don't have the new value already.
        if (holdsValues(own.kind()) && holdsValues(start.now.kind()) && isSameKind)
            addTo(own, start, path + "/");
        else if (follows && own != start.filled)
            leftOut.push_back(path);
    }

    // Records in a list are known by their first field, as everywhere in these data.
    static Value sameAs(const Value& item, const Value& list)
    {
        const auto isSame = [&](const Value& other) {
            if (item.kind() != Kind::record || item.empty())
                return other == item;
            const std::string id(item.keyAt(1));
            return other[id] == item[id];
        };
        const auto found = std::find_if(list.begin(), list.end(), isSame);
        return found == list.end() ? Value() : *found;
    }

    // A lineup only names players and tactics. Which ones is the user's choice.
    bool isChosen(const Value& item) const
    {
        return !follows && item.kind() == Kind::record && item.size() == 1;
    }

    void addToList(const Value& own, const StartData& start, const std::string& path)
    {
        // Places count from 1, so the second item under `mail` is noted as mail/2. An item that
        // `before` has and the records lack meets none of the three cases: play has removed it,
        // and it stays away.
        for (std::size_t place = 1; place <= start.now.size(); ++place) {
            const Value item = start.now.at(place), same = sameAs(item, own),
                        before = sameAs(item, start.before);
            const std::string where = path + std::to_string(place);
            if (!same && !before && !isChosen(item))
                own.push(start.filled.at(place).copy());
            else if (same && !before && same != item) // what play has put there has the same number
                leftOut.push_back(where);
            else if (same && before != item)
                addInside(same, {before, item, start.filled.at(place)}, where);
        }
    }

    const bool follows;
};

}

std::vector<std::string> renew(const Value& records, const StartData& start, bool follows)
{
    Renewal renewal(follows);
    renewal.addTo(records, start, "");
    return renewal.leftOut;
}

}
