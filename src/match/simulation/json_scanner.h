// Reads JSON from front to back, straight into typed records. Match inputs come so often, and a match is
// decided so fast, that making Values of them first would take the longest part.
#pragma once

#include <forward_list>
#include <stdexcept>
#include <string>
#include <string_view>

#include "core/value.h"

namespace simulation {

class JsonScanner {
public:
    class Error : public std::runtime_error {
    public:
        using std::runtime_error::runtime_error;
    };

    explicit JsonScanner(const std::string& text) // which has to outlive it
        : at(text.c_str())
        , last(at + text.size())
    {
    }

    // Calls `field` with every name; it has to read the value. An empty list is an empty record, too, and
    // the other way round.
    template <class Field> void record(const Field& field)
    {
        if (!enter({'{', '}'}, {'[', ']'}, "a record"))
            return;
        do {
            const std::string_view name = string();
            expect(':', "a colon");
            field(name);
        } while (more('}'));
    }

    // Calls `item` for every one; it has to read it.
    template <class Item> void list(const Item& item)
    {
        if (!enter({'[', ']'}, {'{', '}'}, "a list"))
            return;
        do
            item();
        while (more(']'));
    }

    // Whether a null came next; it is read then.
    bool null()
    {
        const bool came = peek() == 'n';
        if (came)
            expectWord("null");
        return came;
    }
    double number();
    Value value();
    void end();

private:
    struct Brackets {
        char open;
        char close;
    };

    // The next character that isn't blank. The text ends with a NUL, which fits nowhere.
    char peek()
    {
        while (*at <= ' ' && (*at == ' ' || *at == '\n' || *at == '\r' || *at == '\t'))
            ++at;
        return *at;
    }
    bool take(char wanted)
    {
        const bool taken = peek() == wanted;
        at += taken;
        return taken;
    }
    void expect(char wanted, std::string_view name)
    {
        if (!take(wanted))
            fail(name);
    }

    [[noreturn]] void fail(std::string_view wanted) const;
    bool enter(Brackets own, Brackets other, std::string_view name); // false when it is empty
    bool more(char close);
    void expectWord(std::string_view word);
    std::string_view string(); // lasts as long as the scanner
    double unusualNumber(bool negative);
    std::string_view unusualString(const char* start);

    const char* at;
    const char* last;
    std::forward_list<std::string> unescaped;
    int depth = 0;
};

}
