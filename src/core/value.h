// What tables, settings and server messages are made of: nothing, a truth value, a number, a text
// (any bytes), a list or a record. Lists and records are shared: who changes one changes it for
// every reader, so setting a field is allowed through a const Value. One thread at a time may hold
// a value and all that it shares.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <iterator>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

template <class Type>
concept PlainNumber = std::is_arithmetic_v<Type> && !std::is_same_v<Type, bool>;

class Value {
public:
    enum class Kind : std::uint8_t { none, boolean, number, text, list, record };
    struct Field;

    Value() noexcept = default;
    Value(std::same_as<bool> auto truth) noexcept; // (a plain bool would take pointers too)
    Value(PlainNumber auto number) noexcept;
    Value(std::string_view text);
    Value(const char* text);
    Value(const std::string& text);
    // A record of these fields, as a request is written: {{"mail_id", 7}, {"all", false}}.
    Value(std::initializer_list<Field> fields);

    Value(const Value& other) noexcept;
    Value(Value&& other) noexcept;
    Value& operator=(const Value& other) noexcept;
    Value& operator=(Value&& other) noexcept;
    ~Value();

    static Value list(std::initializer_list<Value> items = {});
    static Value record();

    Kind kind() const noexcept;
    bool isNone() const noexcept;
    explicit operator bool() const noexcept; // only nothing and false are false; 0 and "" are true

    // Reading never fails: what is absent or of another kind is false, 0, "" or empty.
    bool truth() const noexcept;                             // as above
    double number(double otherwise = 0) const;               // decimal text counts as its number
    int integer(int otherwise = 0) const;                    // the number without its fraction, clamped
    std::string text(std::string_view otherwise = "") const; // numbers in their shortest form
    // The text itself, without a copy; "" for other kinds. It lasts no longer than this very Value,
    // so a passing one (record["name"]) has to be read with text().
    std::string_view bytes() const& noexcept;
    std::string_view bytes() const&& = delete;

    // Setting a field of what is no record throws std::logic_error, and so does adding an item to what
    // is no list. An empty list and an empty record look alike in files, so either becomes what is needed.

    // Records, in the order in which their fields were first set.
    Value operator[](std::string_view key) const;
    Value operator[](double key) const; // by the number's shortest text: 3.0 finds "3"
    // By a number or a text that stands elsewhere: global_data::item[goods["item_id"]]. Nothing finds
    // nothing.
    Value operator[](const std::same_as<Value> auto& key) const { return find(key); }
    bool has(std::string_view key) const;
    bool has(double key) const;
    void set(std::string_view key, Value value) const; // setting nothing removes the field
    void set(double key, Value value) const;
    std::string_view keyAt(std::size_t n) const; // counted from 1; lasts until a field comes or goes

    // Lists, counted from 1. at() and removeAt() also take a record's n-th value.
    Value at(std::size_t n) const;
    void setAt(std::size_t n, Value value) const; // a gap is filled with nothing
    void push(Value value) const;
    void insertAt(std::size_t n, Value value) const;
    void removeAt(std::size_t n) const;
    void clear() const;

    std::size_t size() const noexcept; // items or fields; 0 for other kinds
    bool empty() const noexcept;

    // Range-for runs over list items, or over a record's values; fields() over {key, value}. Items may
    // be added and removed meanwhile, the current one too: none of the others is skipped or repeated.
    class Iterator;
    Iterator begin() const;
    Iterator end() const;
    class Fields;
    Fields fields() const;

    Value copy() const;                                     // deep: nothing in it is shared with this one
    bool is(const Value& other) const noexcept;             // the same list or record, not only equal ones
    friend bool operator==(const Value& a, const Value& b); // equal content, whatever the fields' order

private:
    friend class ValueBuilder;
    struct Text;
    struct Keys;
    struct Box {
        std::uint32_t references = 1;
        Kind kind;
    };
    struct Container;
    class Copier;

    static constexpr std::size_t shortText = 14;
    static constexpr std::uint8_t boxed = 255;

    // A number, a truth value or a short text stands in `store`; anything longer is boxed, and `store`
    // holds the address. Unused bytes are 0, so that two short texts can be compared as two words.
    struct Content {
        alignas(8) char store[shortText] = {};
        std::uint8_t length = 0; // of a short text, or `boxed`
        Kind kind = Kind::none;  // for a record too it says `list`: the box knows better
    };

    explicit Value(Box* box) noexcept;
    Value find(const Value& key) const;
    Box* box() const noexcept;
    double plainNumber() const noexcept;
    Container* container() const noexcept;
    Container& changeable(Kind wanted, std::string_view what) const;
    static bool sameItems(const Container& a, const Container& b);
    static void destroy(Box* box) noexcept;
    static void sweep(Container* container) noexcept;

    Content content;
};

struct Value::Field {
    std::string_view key;
    Value value;
};

class Value::Iterator {
public:
    using iterator_category = std::input_iterator_tag;
    using value_type = Value;
    using difference_type = std::ptrdiff_t;
    using pointer = const Value*;
    using reference = Value;

    Iterator() noexcept = default; // the end of any list
    explicit Iterator(const Value& whole);
    Iterator(const Iterator& other);
    Iterator& operator=(const Iterator& other);
    ~Iterator();

    Value operator*() const;
    Iterator& operator++();
    Iterator operator++(int);
    bool operator==(const Iterator& other) const noexcept;

private:
    friend class Value;
    friend class Fields;
    void enlist() noexcept;
    void delist() noexcept;
    bool ended() const noexcept;

    Value whole;
    std::ptrdiff_t place = 0; // -1 after the first item was removed under way
    Iterator* next = nullptr; // others that run over the same list: removals move them all
};

class Value::Fields {
public:
    class Iterator {
    public:
        using iterator_category = std::input_iterator_tag;
        using value_type = Field;
        using difference_type = std::ptrdiff_t;
        using pointer = const Field*;
        using reference = Field;

        Iterator() noexcept = default;
        explicit Iterator(const Value& record);
        Field operator*() const; // the key lasts until the next step
        Iterator& operator++();
        bool operator==(const Iterator& other) const noexcept { return values == other.values; }

    private:
        void readKey();

        Value::Iterator values;
        Value key;
    };

    explicit Fields(const Value& whole)
        : record(whole)
    {
    }
    Iterator begin() const { return Iterator(record); }
    Iterator end() const { return {}; }

private:
    Value record;
};

inline Value::Value(std::same_as<bool> auto truth) noexcept
{
    content.kind = Kind::boolean;
    content.store[0] = truth;
}

inline Value::Value(PlainNumber auto number) noexcept
{
    const auto wide = double(number);
    std::memcpy(content.store, &wide, sizeof wide);
    content.kind = Kind::number;
}

inline Value::Value(const Value& other) noexcept
    : content(other.content)
{
    if (content.length == boxed)
        ++box()->references;
}

inline Value::Value(Value&& other) noexcept
    : content(std::exchange(other.content, {}))
{
}

inline Value& Value::operator=(const Value& other) noexcept
{
    Value(other).content = std::exchange(content, other.content);
    return *this;
}

inline Value& Value::operator=(Value&& other) noexcept
{
    Value old = std::move(*this);
    content = std::exchange(other.content, {});
    return *this;
}

inline Value::~Value()
{
    if (content.length == boxed && --box()->references == 0)
        destroy(box());
}

inline Value::Box* Value::box() const noexcept
{
    Box* address;
    std::memcpy(&address, content.store, sizeof address);
    return address;
}

inline Value::Kind Value::kind() const noexcept
{
    return content.kind == Kind::list ? box()->kind : content.kind;
}

inline bool Value::isNone() const noexcept
{
    return content.kind == Kind::none;
}

inline bool Value::truth() const noexcept
{
    return content.kind == Kind::boolean ? content.store[0] != 0 : content.kind != Kind::none;
}

inline Value::operator bool() const noexcept
{
    return truth();
}
