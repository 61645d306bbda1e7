/*
 * Implements a value that is nothing, a boolean, a number, a text, a list or a record. Short texts
 * are packed into the value itself; longer ones, lists and records lie in a box. Values can point
 * to the same Container, so a change made through one is seen through the others, and copy() is
 * the way to a separate one. A record keeps its items beside a Keys object with their names in the
 * same order, which several records may share until one of them changes its fields. Running loops
 * are registered in their Container, which corrects their places when items come or go.
 */
#include "core/value.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <functional>
#include <new>
#include <optional>
#include <stdexcept>

#include "core/text.h"
#include "core/value_parts.h"

// The letters follow directly after this header in the same allocation, without a closing zero.
struct Value::Text : Value::Box {
    std::size_t length = 0;

    char* letters() noexcept { return reinterpret_cast<char*>(this + 1); }
};

namespace {

// Up to this many names are compared one by one; beyond it Keys builds a hash index.
constexpr std::size_t namesWithoutIndex = 8;

// Numbers are looked up by their written form, so row[64] and row["64"] are the same field.
std::string rowKey(double key)
{
    return text::number(key + 0.0); // -0 finds "0"
}

// A value's content as two words: short texts are equal when these are.
struct Words {
    std::uint64_t low = 0;
    std::uint64_t high = 0;
    bool operator==(const Words&) const = default;
};
// packed() puts the length and the kind into the top two bytes of the high word. Only in this byte
// order do they land in the last two bytes of the content.
static_assert(std::endian::native == std::endian::little);

// Copies because the letters may lie at any address, and widens to 64 bits so that the caller's
// shifts lose nothing.
template <class Word> std::uint64_t load(const char* letters)
{
    Word word;
    std::memcpy(&word, letters, sizeof word);
    return word;
}

// Up to 14 letters, with two loads that may overlap in place of a loop: every look-up of a field by
// its name comes through here.
Words packed(std::string_view text)
{
    const char* const letters = text.data();
    const std::size_t size = text.size();
    const std::size_t bits = size * 8;
    Words words;
    // The overlap holds the same letters in both loads, so joining them with | does no harm.
    // "inventory" has 72 bits: the first load takes "inventor", the second "nventory", and the
    // shift by 56 leaves its "y". At exactly 8 letters the shift would be 64, which is undefined,
    // hence the 0.
    if (size >= 8) {
        words.low = load<std::uint64_t>(letters);
        words.high = size == 8 ? 0 : load<std::uint64_t>(letters + size - 8) >> (128 - bits);
    } else if (size >= 4) {
        words.low = load<std::uint32_t>(letters) | load<std::uint32_t>(letters + size - 4) << (bits - 32);
    } else if (size > 0) {
        // One letter is read three times into the same place; with two, the middle and the last
        // coincide; with three, each has its own.
        words.low = load<std::uint8_t>(letters) | load<std::uint8_t>(letters + size / 2) << size / 2 * 8
            | load<std::uint8_t>(letters + size - 1) << (bits - 8);
    }
    // Unused bytes stay 0 and the length is part of the word, so texts are equal exactly when
    // their words are. This needs at most 14 letters: more would run into the length.
    words.high |= std::uint64_t(size) << 48 | std::uint64_t(Value::Kind::text) << 56;
    return words;
}

// Takes the upper half of the last product, where the bits depend on more of the input, because
// slots are chosen by the low bits of the result.
std::uint32_t mix(const Words& words)
{
    std::uint64_t hash = (words.low ^ std::rotl(words.high, 31)) * 0x9e3779b97f4a7c15u;
    hash ^= hash >> 32;
    return std::uint32_t(hash * 0xd6e8feb86659fd93u >> 32);
}

std::uint32_t mix(std::string_view letters)
{
    return std::uint32_t(std::hash<std::string_view>()(letters));
}

// The whole text has to be a number, apart from blanks around it: " 1e3 " gives 1000, "12px" and
// "1e999" give none.
std::optional<double> decimal(std::string_view text)
{
    const std::string_view trimmed = text::trim(text);
    const char* first = trimmed.data();
    const char* const last = first + trimmed.size();
    // from_chars doesn't take a plus sign. "+-5" is still refused, as the minus is then no digit
    // and the trimmed text doesn't begin with it.
    first += trimmed.starts_with('+');
    // from_chars would also read "inf" and "nan".
    const char* const digit = first + (trimmed.starts_with('-') ? 1 : 0);
    if (digit == last || !((*digit >= '0' && *digit <= '9') || *digit == '.'))
        return {};
    double number = 0;
    const auto [end, error] = std::from_chars(first, last, number);
    return error == std::errc() && end == last ? std::optional(number) : std::nullopt;
}

}

// Names

std::size_t Value::Keys::find(std::string_view name) const
{
    // Takes the hash as a function, so that it is worked out only when there is an index.
    const auto search = [this](auto hashOf, auto same) {
        if (slots.empty()) {
            for (std::size_t n = 0; n < names.size(); ++n)
                if (same(names[n]))
                    return n;
            return missing;
        }
        const std::uint32_t hash = hashOf();
        // A slot holds a name's place counted from 1, and 0 marks a free one. The number of slots
        // is a power of two, so the mask wraps around, and at least half of them are free, so the
        // search ends.
        for (std::size_t n = hash & (slots.size() - 1); slots[n].place != 0; n = (n + 1) & (slots.size() - 1))
            if (slots[n].hash == hash && same(names[slots[n].place - 1]))
                return std::size_t(slots[n].place - 1);
        return missing;
    };
    if (name.size() > shortText)
        return search([name] { return mix(name); }, [name](const Value& key) { return key.bytes() == name; });
    const Words words = packed(name);
    // The words include length and kind, so a long name, which holds an address there, can't be
    // mistaken for a short one.
    return search([words] { return mix(words); },
        [words](const Value& key) { return std::bit_cast<Words>(key.content) == words; });
}

// The name must not be there yet; Value::set() looks first. New names enter the index while it
// stays at most half full, otherwise it is rebuilt larger.
void Value::Keys::add(std::string_view name)
{
    names.emplace_back(name);
    if (names.size() * 2 <= slots.size())
        enter(names.size());
    else if (names.size() > namesWithoutIndex)
        index();
}

void Value::Keys::index()
{
    // The ninth name makes 32 slots, since 19 is rounded up. They last until 16 names, and the
    // seventeenth leads to 64.
    slots.assign(std::bit_ceil(names.size() * 2 + 1), {});
    for (std::size_t place = 1; place <= names.size(); ++place)
        enter(place);
}

// Takes the place counted from 1. The hash has to be made just as find() makes it, by words for
// short names and by letters for long ones, or the name would never be found.
void Value::Keys::enter(std::size_t place)
{
    const Value& name = names[place - 1];
    const std::uint32_t hash
        = name.content.length == boxed ? mix(name.bytes()) : mix(std::bit_cast<Words>(name.content));
    std::size_t n = hash & (slots.size() - 1);
    while (slots[n].place != 0)
        n = (n + 1) & (slots.size() - 1);
    slots[n] = {hash, std::uint32_t(place)};
}

// Takes the place counted from 0, unlike the slots. Later names move up by one, so their slots are
// renumbered as well.
void Value::Keys::remove(std::size_t place)
{
    names.erase(names.begin() + std::ptrdiff_t(place));
    if (slots.empty())
        return;
    const std::size_t mask = slots.size() - 1;
    std::size_t hole = 0;
    for (std::size_t n = 0; n < slots.size(); ++n) {
        if (slots[n].place == place + 1)
            hole = n;
        else if (slots[n].place > place + 1)
            --slots[n].place;
    }
    // Close the gap, so that no search stops before the names that had to give way to this one.
    for (std::size_t n = (hole + 1) & mask; slots[n].place != 0; n = (n + 1) & mask) {
        const std::size_t home = slots[n].hash & mask;
        // An entry may move into the hole only if its home doesn't lie after the hole. With the
        // hole at 5, an entry at 6 whose home is 4 moves (2 >= 1), and one whose home is 6 stays
        // (0 < 1). The mask keeps these distances right across the end of the table.
        if (((n - home) & mask) >= ((n - hole) & mask)) {
            slots[hole] = slots[n];
            hole = n;
        }
    }
    slots[hole] = {};
}

// Lists and records inside

void Value::Container::shareKeys(Keys* others) noexcept
{
    // Counted up before the old ones are released: if both are the same object, it would otherwise
    // be freed in between.
    if (others)
        ++others->references;
    ValueBuilder::release(std::exchange(keys, others));
}

// To be called before names are changed: names shared with other records are copied first, so that
// those records keep their fields.
Value::Keys& Value::Container::ownKeys()
{
    if (!keys) {
        keys = new Keys;
    } else if (keys->references > 1) {
        auto* own = new Keys(*keys);
        // The count was copied along with the names, but only this record holds the new object.
        own->references = 1;
        --keys->references;
        keys = own;
    }
    return *keys;
}

void Value::Container::remove(std::size_t place)
{
    const Value kept = items[place]; // freed only when everything here is in order again
    items.erase(items.begin() + std::ptrdiff_t(place));
    if (kind == Kind::record)
        ownKeys().remove(place);
    // A loop at or behind the removed item steps back, so that its next step reaches the item that
    // moved up. Removing item 2 in a loop at place 2 sets it to 1, and ++ leads to the new item 2.
    for (Iterator* loop = loops; loop; loop = loop->next)
        if (loop->place >= std::ptrdiff_t(place))
            --loop->place;
}

Value ValueBuilder::list(std::span<Value> items)
{
    auto* container = new Value::Container(Value::Kind::list);
    // The container belongs to a value before anything is moved in, so it is freed if that throws.
    Value list(container);
    container->items.assign(std::move_iterator(items.begin()), std::move_iterator(items.end()));
    return list;
}

// The names must match the items in number and order. The record adds its own reference to them
// and the caller keeps his.
Value ValueBuilder::record(Keys& keys, std::span<Value> items)
{
    auto* container = new Value::Container(Value::Kind::record);
    Value record(container);
    container->items.assign(std::move_iterator(items.begin()), std::move_iterator(items.end()));
    container->shareKeys(&keys);
    return record;
}

void ValueBuilder::release(Keys* keys) noexcept
{
    if (keys && --keys->references == 0)
        delete keys;
}

// Making and freeing

Value::Value(std::string_view text)
{
    if (text.size() <= shortText) {
        content = std::bit_cast<Content>(packed(text));
        return;
    }
    content.kind = Kind::text;
    // Header and letters share one piece of raw memory. destroy() gives it back without running a
    // destructor, so Text must not hold anything that needs one.
    auto* box = new (::operator new(sizeof(Text) + text.size())) Text;
    box->kind = Kind::text;
    box->length = text.size();
    std::copy(text.begin(), text.end(), box->letters());
    // The address is stored as that of the base, because box() reads it back as one.
    const Box* address = box;
    std::memcpy(content.store, &address, sizeof address);
    content.length = boxed;
}

// A null pointer gives an empty text, which is still a text and not a none.
Value::Value(const char* text)
    : Value(text ? std::string_view(text) : std::string_view())
{
}

Value::Value(const std::string& text)
    : Value(std::string_view(text))
{
}

// Goes through set(), so a repeated name keeps its last value and a field that is none is left
// out.
Value::Value(std::initializer_list<Field> fields)
    : Value(record())
{
    for (const Field& field : fields)
        set(field.key, field.value);
}

// Marks a record as a list too: here the kind only says that there is a container, and the
// container itself knows which of the two it is. Long texts don't come through here.
Value::Value(Box* box) noexcept
{
    std::memcpy(content.store, &box, sizeof box);
    content.length = boxed;
    content.kind = Kind::list;
}

Value Value::list(std::initializer_list<Value> items)
{
    auto* container = new Container(Kind::list);
    Value list(container);
    container->items = items;
    return list;
}

Value Value::record()
{
    return Value(new Container(Kind::record));
}

// Goes by the kind stored in the box, as the value that pointed to it may be gone.
void Value::destroy(Box* box) noexcept
{
    if (box->kind == Kind::text)
        ::operator delete(static_cast<Text*>(box));
    else
        sweep(static_cast<Container*>(box));
}

// Frees what lies inside a list one after the other instead of one within the other: however deep the
// lists are nested, the stack stays shallow.
void Value::sweep(Container* container) noexcept
{
    thread_local Container* doomed = nullptr;
    thread_local bool sweeping = false;
    // Deleting a container frees its items, which leads back here; such a call only hangs its
    // container on the chain and returns. The outermost call then takes them off one by one. Each
    // thread has its own chain.
    container->doomed = std::exchange(doomed, container);
    if (sweeping)
        return;
    sweeping = true;
    while (doomed)
        delete std::exchange(doomed, doomed->doomed);
    sweeping = false;
}

// Reading

Value::Container* Value::container() const noexcept
{
    return content.kind == Kind::list ? static_cast<Container*>(box()) : nullptr;
}

// Only for values of kind number; for others the bytes would be read as a meaningless one.
double Value::plainNumber() const noexcept
{
    double number;
    std::memcpy(&number, content.store, sizeof number);
    return number;
}

double Value::number(double otherwise) const
{
    if (content.kind == Kind::number)
        return plainNumber();
    return content.kind == Kind::text ? decimal(bytes()).value_or(otherwise) : otherwise;
}

// Drops the fraction and stays within the range of int: -3.9 gives -3 and 1e20 gives 2147483647.
// The clamp must come first, since casting a number that is too large is undefined.
int Value::integer(int otherwise) const
{
    const double wide = number(otherwise);
    if (std::isnan(wide))
        return otherwise;
    constexpr std::numeric_limits<int> limits;
    return int(std::clamp<double>(wide, limits.min(), limits.max()));
}

std::string Value::text(std::string_view otherwise) const
{
    if (content.kind == Kind::number)
        return text::number(plainNumber());
    return std::string(content.kind == Kind::text ? bytes() : otherwise);
}

// A short text is viewed inside this very value, so the view is good only while the value exists
// unchanged. Anything but a text gives an empty view.
std::string_view Value::bytes() const& noexcept
{
    if (content.kind != Kind::text)
        return {};
    if (content.length != boxed)
        return {content.store, content.length};
    auto* text = static_cast<Text*>(box());
    return {text->letters(), text->length};
}

// Something that isn't there, or a value without fields, gives none and no error, so look-ups can
// be chained.
Value Value::operator[](std::string_view key) const
{
    const Container* whole = container();
    const std::size_t place = whole ? whole->find(key) : Keys::missing;
    return place == Keys::missing ? Value() : whole->items[place];
}

Value Value::operator[](double key) const
{
    return (*this)[rowKey(key)];
}

Value Value::find(const Value& key) const
{
    if (key.kind() == Kind::number)
        return (*this)[key.plainNumber()];
    return key.kind() == Kind::text ? (*this)[key.bytes()] : Value();
}

bool Value::has(std::string_view key) const
{
    const Container* whole = container();
    return whole && whole->find(key) != Keys::missing;
}

bool Value::has(double key) const
{
    return has(rowKey(key));
}

std::string_view Value::keyAt(std::size_t n) const
{
    const Container* whole = container();
    // Places count from 1. For 0 the subtraction wraps to the largest number and fails the same
    // test as a place past the end.
    return whole && whole->keys && n - 1 < whole->items.size() ? whole->keys->names[n - 1].bytes()
                                                               : std::string_view();
}

Value Value::at(std::size_t n) const
{
    const Container* whole = container();
    return whole && n - 1 < whole->items.size() ? whole->items[n - 1] : Value();
}

std::size_t Value::size() const noexcept
{
    const Container* whole = container();
    return whole ? whole->items.size() : 0;
}

bool Value::empty() const noexcept
{
    return size() == 0;
}

// Changing

Value::Container& Value::changeable(Kind wanted, std::string_view what) const
{
    Container* whole = container();
    // An empty container may still become the other kind, for all values that share it: push() on
    // an empty record turns it into a list. Names it may still hold are dropped, as a list has
    // none.
    if (whole && whole->kind != wanted && whole->items.empty()) {
        whole->shareKeys(nullptr);
        whole->kind = wanted;
    }
    if (!whole || whole->kind != wanted)
        throw std::logic_error(
            std::string(what) + ": this value is no " + (wanted == Kind::record ? "record" : "list"));
    return *whole;
}

// Setting none removes the field, or does nothing if there is none. A replaced value is swapped
// into the parameter and freed only on return, when the record is in order again.
void Value::set(std::string_view key, Value value) const
{
    Container& record = changeable(Kind::record, key);
    const std::size_t place = record.find(key);
    if (place != Keys::missing) {
        if (value.isNone())
            record.remove(place);
        else
            std::swap(record.items[place], value);
    } else if (!value.isNone()) {
        // Items and names grow together at the end, because a name belongs to the item at the same
        // place.
        record.items.push_back(std::move(value));
        record.ownKeys().add(key);
    }
}

void Value::set(double key, Value value) const
{
    set(rowKey(key), std::move(value));
}

// Places in between are filled with none: setAt(5) on a list of two makes items 3 and 4 none.
// Setting none keeps the item, unlike in a record.
void Value::setAt(std::size_t n, Value value) const
{
    Container& list = changeable(Kind::list, "setAt");
    if (n == 0)
        throw std::logic_error("setAt: items are counted from 1");
    if (n > list.items.size())
        list.items.resize(n);
    std::swap(list.items[n - 1], value);
}

void Value::push(Value value) const
{
    changeable(Kind::list, "push").items.push_back(std::move(value));
}

void Value::insertAt(std::size_t n, Value value) const
{
    Container& list = changeable(Kind::list, "insertAt");
    // Past the end there is nothing to move, so setAt() does the work, and its check for 0 applies
    // here too.
    if (n == 0 || n > list.items.size())
        return setAt(n, std::move(value));
    const auto place = std::ptrdiff_t(n - 1);
    list.items.insert(list.items.begin() + place, std::move(value));
    // A loop at or behind the new item moves along with its own, so it doesn't meet that one
    // twice.
    for (Iterator* loop = list.loops; loop; loop = loop->next)
        if (loop->place >= place)
            ++loop->place;
}

// Takes fields out of records as well, together with their names. A place outside is ignored.
void Value::removeAt(std::size_t n) const
{
    Container* whole = container();
    if (whole && n - 1 < whole->items.size())
        whole->remove(n - 1);
}

void Value::clear() const
{
    Container* whole = container();
    if (!whole)
        return;
    // The old items are held until the end, so that what their destruction sets off finds the
    // container already empty.
    const std::vector<Value> old = std::exchange(whole->items, {});
    whole->shareKeys(nullptr);
    for (Iterator* loop = whole->loops; loop; loop = loop->next)
        loop->place = -1;
}

// Whole values

// Not even long texts and field names are shared with a copy, so that it may go to another thread.
class Value::Copier {
public:
    Copier() = default;
    Copier(const Copier&) = delete;
    Copier& operator=(const Copier&) = delete;
    ~Copier() { ValueBuilder::release(ours); }

    // A list that occurs in two places becomes two lists. Numbers and other values without a box
    // are returned as they are.
    Value copy(const Value& value)
    {
        const Container* whole = value.container();
        if (!whole)
            return value.content.kind == Kind::text ? Value(value.bytes()) : value;
        std::vector<Value> items;
        items.reserve(whole->items.size());
        for (const Value& item : whole->items)
            items.push_back(copy(item));
        if (whole->kind == Kind::list)
            return ValueBuilder::list(items);
        // The names come after the items on purpose: copying nested records may replace the names
        // remembered here.
        return whole->keys ? ValueBuilder::record(copyOf(*whole->keys), items) : record();
    }

private:
    // The rows of a table come one after the other, and their copies share names as they do.
    Keys& copyOf(const Keys& keys)
    {
        if (theirs != &keys) {
            // Releases only the reference held here; records already made keep theirs.
            ValueBuilder::release(std::exchange(ours, new Keys));
            for (const Value& name : keys.names)
                ours->add(name.bytes());
            theirs = &keys;
        }
        return *ours;
    }

    const Keys* theirs = nullptr;
    Keys* ours = nullptr;
};

Value Value::copy() const
{
    return Copier().copy(*this);
}

// True only for the very same list or record. Two nones or two equal texts are not the same in
// this sense.
bool Value::is(const Value& other) const noexcept
{
    return container() && container() == other.container();
}

// Kinds aren't converted: the number 1 and the text "1" differ, as do an empty list and an empty
// record.
bool operator==(const Value& a, const Value& b)
{
    if (a.kind() != b.kind())
        return false;
    switch (a.kind()) {
    case Value::Kind::none:
        return true;
    case Value::Kind::boolean:
        return a.truth() == b.truth();
    case Value::Kind::number:
        return a.plainNumber() == b.plainNumber();
    case Value::Kind::text:
        return a.bytes() == b.bytes();
    default:
        return a.is(b) || Value::sameItems(*a.container(), *b.container());
    }
}

bool Value::sameItems(const Container& a, const Container& b)
{
    if (a.items.size() != b.items.size())
        return false;
    // With shared names the places correspond and no look-up is needed. Otherwise the order of
    // fields doesn't matter: the sizes are equal and names occur once, so finding all names of one
    // in the other is enough.
    if (a.kind == Kind::list || a.keys == b.keys)
        return a.items == b.items;
    for (std::size_t n = 0; n < a.items.size(); ++n) {
        const std::size_t place = b.find(a.keys->names[n].bytes());
        if (place == Keys::missing || !(a.items[n] == b.items[place]))
            return false;
    }
    return true;
}

// Loops

Value::Iterator Value::begin() const
{
    // The iterator holds the value itself, so the container outlives the loop even if the last
    // other value lets go of it.
    return Iterator(*this);
}

Value::Iterator Value::end() const
{
    // Stands for no position, only for having ended, so a loop also reaches items that are added
    // at the end while it runs.
    return {};
}

Value::Fields Value::fields() const
{
    return Fields(*this);
}

Value::Iterator::Iterator(const Value& value)
    : whole(value)
{
    enlist();
}

// A copy has to register under its own address; the link to the next loop must not be copied.
Value::Iterator::Iterator(const Iterator& other)
    : whole(other.whole)
    , place(other.place)
{
    enlist();
}

Value::Iterator& Value::Iterator::operator=(const Iterator& other)
{
    if (this != &other) {
        // Has to happen while whole still names the old container, or this loop would stay in the
        // wrong chain.
        delist();
        whole = other.whole;
        place = other.place;
        enlist();
    }
    return *this;
}

Value::Iterator::~Iterator()
{
    delist();
}

void Value::Iterator::enlist() noexcept
{
    if (Container* container = whole.container())
        next = std::exchange(container->loops, this);
}

void Value::Iterator::delist() noexcept
{
    Container* container = whole.container();
    if (!container)
        return;
    // Follows the links themselves and not the loops, so the first in the chain needs no case of
    // its own. This loop must be in it.
    Iterator** link = &container->loops;
    while (*link != this)
        link = &(*link)->next;
    *link = next;
}

bool Value::Iterator::ended() const noexcept
{
    // Compared as signed numbers: a place of -1 comes before the first item and isn't the end.
    return place >= std::ptrdiff_t(whole.size());
}

Value Value::Iterator::operator*() const
{
    return whole.at(std::size_t(place + 1));
}

Value::Iterator& Value::Iterator::operator++()
{
    ++place;
    return *this;
}

Value::Iterator Value::Iterator::operator++(int)
{
    Iterator before = *this;
    ++place;
    return before;
}

bool Value::Iterator::operator==(const Iterator& other) const noexcept
{
    // Ended loops are equal whatever they ran over. Otherwise only the places are compared, so
    // both must belong to the same value.
    return ended() == other.ended() && (ended() || place == other.place);
}

// Anything but a record is replaced by none, so the loop ends at once.
Value::Fields::Iterator::Iterator(const Value& record)
    : values(record.kind() == Kind::record ? record : Value())
{
    readKey();
}

void Value::Fields::Iterator::readKey()
{
    // The name is read when the loop arrives, so it can still be given out after the body has
    // changed the record. Past the end it is empty.
    key = values.whole.keyAt(std::size_t(values.place + 1));
}

Value::Field Value::Fields::Iterator::operator*() const
{
    return {key.bytes(), *values};
}

Value::Fields::Iterator& Value::Fields::Iterator::operator++()
{
    ++values;
    readKey();
    return *this;
}
