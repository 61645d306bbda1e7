/*
 * Translates between Value records and protobuf messages whose types are known only at run time,
 * from registered descriptor files. A Catalogue keeps those files and builds a descriptor pool and
 * a message factory from them at the first lookup of a name; registering more throws these away
 * again. Encoding makes an empty message, sets it through fill and put, and serializes it.
 * Decoding parses the bytes, and a Reader turns the message into a record. The free functions at
 * the end work on one shared catalogue.
 */
#include "core/messages.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <limits>
#include <map>
#include <memory>
#include <span>
#include <stdexcept>
#include <vector>

#include <google/protobuf/arena.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/descriptor_database.h>
#include <google/protobuf/dynamic_message.h>

#include "core/log.h"
#include "core/value_parts.h"

namespace messages {

namespace {

namespace pb = google::protobuf;
using Field = pb::FieldDescriptor;

class ErrorLog : public pb::DescriptorPool::ErrorCollector {
public:
    void AddError(const std::string& file, const std::string& element, const pb::Message*, ErrorLocation,
        const std::string& what) override
    {
        errors::report("message descriptors: " + file + ": " + element + ": " + what);
    }
};

// Everything built from the registered files. Files may refer to later ones, so it is built at the first use.
struct Built {
    // A file that clashes is reported and left out, and the others go on. Nothing is linked yet:
    // the pool takes a file from the database when a name in it is first asked for.
    explicit Built(const std::vector<pb::FileDescriptorProto>& registered)
    {
        for (const pb::FileDescriptorProto& file : registered) {
            if (!files.Add(file))
                errors::report("message descriptors: " + file.name() + " repeats names of an earlier file");
        }
    }

    // The order matters: the pool points to the files and the log, the factory to the pool, and
    // the prototypes belong to the factory. Destruction runs backwards, so none outlives what it
    // uses.
    pb::SimpleDescriptorDatabase files;
    ErrorLog log;
    pb::DescriptorPool pool{&files, &log};
    pb::DynamicMessageFactory factory{&pool};
    std::map<std::string, const pb::Message*, std::less<>> prototypes;
};

// --- from values

[[noreturn]] void fail(const Field& field, std::string_view expected)
{
    throw std::runtime_error(field.full_name() + " expects " + std::string(expected));
}

std::uint64_t fromEightBytes(std::string_view bytes)
{
    std::uint64_t result = 0;
    for (const char byte : bytes)
        result = result << 8 | static_cast<unsigned char>(byte);
    return result;
}

template <class Integer> Integer integerOf(const Field& field, const Value& value)
{
    if (value.kind() == Value::Kind::text) {
        const std::string_view text = value.bytes();
        // Ids go back to the server as the 8 bytes in which they came. None of them looks like a number.
        const bool isDecimal = text.find_first_not_of("0123456789") == text.npos;
        // Only 64-bit fields take raw bytes. Eight digits, such as "12345678", are read as the
        // decimal number instead.
        if (sizeof(Integer) == 8 && text.size() == 8 && !isDecimal)
            return static_cast<Integer>(fromEightBytes(text));
        Integer result = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), result);
        // The whole text must be used up, so "12a" fails, as do an empty text and a number too
        // large for the type.
        if (error != std::errc() || end != text.data() + text.size())
            fail(field, "a whole number");
        return result;
    }
    if (value.kind() != Value::Kind::number)
        fail(field, "a whole number");
    const double number = std::trunc(value.number());
    // The highest integer itself has no double of its own, but the power of two after it does.
    const double end = std::ldexp(1.0, std::numeric_limits<Integer>::digits);
    // For 32 bits signed, digits is 31: the range runs from -2147483648 to just below 2147483648.
    // Unsigned has 32 digits and runs from 0 to just below 4294967296.
    const double first = std::is_signed_v<Integer> ? -end : 0;
    // Written as a negation so that NaN, which fails both comparisons, is refused too. Casting a
    // double outside the range would be undefined behaviour.
    if (!(number >= first && number < end))
        fail(field, "a smaller number");
    return static_cast<Integer>(number);
}

double numberOf(const Field& field, const Value& value)
{
    if (value.kind() != Value::Kind::number && value.kind() != Value::Kind::text)
        fail(field, "a number");
    return value.number();
}

bool truthOf(const Value& value)
{
    return value.kind() == Value::Kind::number ? value.number() != 0 : value.truth();
}

std::string textOf(const Field& field, const Value& value)
{
    if (value.kind() != Value::Kind::number && value.kind() != Value::Kind::text)
        fail(field, "a text");
    return value.text();
}

// Names are tried first, then numbers, also as digits: "3" is read by integerOf. A text that is
// neither fails there with "expects a whole number".
int enumNumber(const Field& field, const Value& value)
{
    if (value.kind() == Value::Kind::text) {
        if (const auto* named = field.enum_type()->FindValueByName(value.text()))
            return named->number();
    }
    const int number = integerOf<std::int32_t>(field, value);
    if (!field.enum_type()->FindValueByNumber(number))
        fail(field, "a value of " + field.enum_type()->full_name());
    return number;
}

void fill(pb::Message& message, const Value& fields);

// An empty list and an empty record look alike when they come from a file.
bool isKind(const Value& value, Value::Kind wanted)
{
    const bool isEither = value.kind() == Value::Kind::list || value.kind() == Value::Kind::record;
    // json::write gives both as [], which json::parse reads as a list. So an empty record that has
    // been through a file still fits a message field.
    return value.kind() == wanted || (isEither && value.empty());
}

// Sets a field, or adds to a repeated one.
void put(pb::Message& message, const Field& field, const Value& value)
{
    const pb::Reflection& access = *message.GetReflection();
    const bool add = field.is_repeated();
    switch (field.cpp_type()) {
    case Field::CPPTYPE_INT32: {
        const auto number = integerOf<std::int32_t>(field, value);
        return add ? access.AddInt32(&message, &field, number) : access.SetInt32(&message, &field, number);
    }
    case Field::CPPTYPE_UINT32: {
        const auto number = integerOf<std::uint32_t>(field, value);
        return add ? access.AddUInt32(&message, &field, number) : access.SetUInt32(&message, &field, number);
    }
    case Field::CPPTYPE_INT64: {
        const auto number = integerOf<std::int64_t>(field, value);
        return add ? access.AddInt64(&message, &field, number) : access.SetInt64(&message, &field, number);
    }
    case Field::CPPTYPE_UINT64: {
        const auto number = integerOf<std::uint64_t>(field, value);
        return add ? access.AddUInt64(&message, &field, number) : access.SetUInt64(&message, &field, number);
    }
    case Field::CPPTYPE_DOUBLE: {
        const double number = numberOf(field, value);
        return add ? access.AddDouble(&message, &field, number) : access.SetDouble(&message, &field, number);
    }
    case Field::CPPTYPE_FLOAT: {
        const auto number = float(numberOf(field, value));
        return add ? access.AddFloat(&message, &field, number) : access.SetFloat(&message, &field, number);
    }
    case Field::CPPTYPE_BOOL: {
        const bool truth = truthOf(value);
        return add ? access.AddBool(&message, &field, truth) : access.SetBool(&message, &field, truth);
    }
    case Field::CPPTYPE_ENUM: {
        const int number = enumNumber(field, value);
        return add ? access.AddEnumValue(&message, &field, number)
                   : access.SetEnumValue(&message, &field, number);
    }
    case Field::CPPTYPE_STRING: {
        std::string text = textOf(field, value);
        return add ? access.AddString(&message, &field, std::move(text))
                   : access.SetString(&message, &field, std::move(text));
    }
    case Field::CPPTYPE_MESSAGE:
        if (!isKind(value, Value::Kind::record))
            fail(field, "a record");
        // MutableMessage creates the nested message if need be, so even an empty record marks the
        // field as present.
        return fill(
            add ? *access.AddMessage(&message, &field) : *access.MutableMessage(&message, &field), value);
    }
}

// Calls put, which comes back here for nested records. A name that the descriptor lacks is an
// error, not skipped. After an exception the message is left half filled.
void fill(pb::Message& message, const Value& fields)
{
    for (const auto& [name, value] : fields.fields()) {
        const Field* field = message.GetDescriptor()->FindFieldByName(std::string(name));
        if (!field)
            throw std::runtime_error(message.GetTypeName() + " has no field " + std::string(name));
        if (!field->is_repeated()) {
            put(message, *field, value);
            continue;
        }
        if (!isKind(value, Value::Kind::list))
            fail(*field, "a list");
        for (const Value& item : value)
            put(message, *field, item);
    }
}

// --- to values

Value eightBytes(std::uint64_t number)
{
    // A double holds all whole numbers exactly only up to 2^53, so 64-bit ones travel as text.
    // Shifts from 56 down to 0 put the highest byte first, as fromEightBytes expects: 258 becomes
    // six zero bytes, 1 and 2.
    char bytes[8];
    for (int n = 0; n < 8; ++n)
        bytes[n] = char(number >> (56 - 8 * n));
    return std::string_view(bytes, sizeof bytes);
}

// Reads one message with all that lies in it. Records with the same fields share their names: a list holds
// hundreds of them.
class Reader {
public:
    Reader() = default;
    Reader(const Reader&) = delete;
    Reader& operator=(const Reader&) = delete;
    ~Reader()
    {
        for (const auto& [set, keys] : known)
            ValueBuilder::release(keys);
    }

    // Items and fields serve as stacks for all records under way. If the outer record has read 2
    // fields, first is 2 for a nested one; with 3 fields of its own that uses places 2 to 4, then
    // cuts both stacks back to 2, and the outer one adds the result as its third.
    Value record(const pb::Message& message)
    {
        const std::size_t first = items.size();
        const pb::Descriptor& description = *message.GetDescriptor();
        for (int n = 0; n < description.field_count(); ++n) {
            const Field& field = *description.field(n);
            // HasField may not be asked about repeated fields, so those are sorted out first; they
            // are in the record even when empty. Unset single fields are left out, and so is a
            // proto3 number of 0 that has no presence of its own.
            if (!field.is_repeated() && !message.GetReflection()->HasField(message, &field))
                continue;
            Value value = field.is_repeated() ? list(message, field) : single(message, field);
            // Pushed only now, both together: a nested call takes its start from items alone and
            // uses it for fields too, so the two must be equally long when it begins.
            items.push_back(std::move(value));
            fields.push_back(&field);
        }
        const Value record
            = ValueBuilder::record(names(std::span(fields).subspan(first)), std::span(items).subspan(first));
        items.resize(first);
        fields.resize(first);
        return record;
    }

private:
    static constexpr int whole = -1;

    // One field, or one item of a repeated field.
    Value single(const pb::Message& message, const Field& field, int item = whole);
    Value list(const pb::Message& message, const Field& field);

    ValueBuilder::Keys& names(std::span<const Field* const> set)
    {
        // The set is in descriptor order, as record collects it, so records of one type with the
        // same fields present find the same keys. Another choice of fields gets keys of its own.
        const auto found = known.find(set);
        if (found != known.end())
            return *found->second;
        auto* const keys = new ValueBuilder::Keys;
        known.emplace(std::vector(set.begin(), set.end()), keys);
        for (const Field* field : set)
            keys->add(field->name());
        return *keys;
    }

    struct ByFields {
        using is_transparent = void;
        // Takes vectors and spans alike, so a lookup needs no vector of its own. The pointers
        // themselves are compared, not the names.
        bool operator()(const auto& a, const auto& b) const
        {
            return std::ranges::lexicographical_compare(a, b);
        }
    };
    std::map<std::vector<const Field*>, ValueBuilder::Keys*, ByFields> known;
    std::vector<Value> items; // of the records being read, the outermost first
    std::vector<const Field*> fields;
};

Value Reader::single(const pb::Message& message, const Field& field, int item)
{
    const pb::Reflection& access = *message.GetReflection();
    const bool one = item == whole;
    // Protobuf may hand out a reference to this when it stores the string in another form, so it
    // has to live until the Value is made.
    std::string scratch;
    switch (field.cpp_type()) {
    case Field::CPPTYPE_INT32:
        return one ? access.GetInt32(message, &field) : access.GetRepeatedInt32(message, &field, item);
    case Field::CPPTYPE_UINT32:
        return one ? access.GetUInt32(message, &field) : access.GetRepeatedUInt32(message, &field, item);
    case Field::CPPTYPE_INT64:
        return eightBytes(std::uint64_t(
            one ? access.GetInt64(message, &field) : access.GetRepeatedInt64(message, &field, item)));
    case Field::CPPTYPE_UINT64:
        return eightBytes(
            one ? access.GetUInt64(message, &field) : access.GetRepeatedUInt64(message, &field, item));
    case Field::CPPTYPE_DOUBLE:
        return one ? access.GetDouble(message, &field) : access.GetRepeatedDouble(message, &field, item);
    case Field::CPPTYPE_FLOAT:
        return one ? access.GetFloat(message, &field) : access.GetRepeatedFloat(message, &field, item);
    case Field::CPPTYPE_BOOL:
        return one ? access.GetBool(message, &field) : access.GetRepeatedBool(message, &field, item);
    case Field::CPPTYPE_ENUM:
        return (one ? access.GetEnum(message, &field) : access.GetRepeatedEnum(message, &field, item))
            ->name();
    case Field::CPPTYPE_STRING:
        return one ? access.GetStringReference(message, &field, &scratch)
                   : access.GetRepeatedStringReference(message, &field, item, &scratch);
    case Field::CPPTYPE_MESSAGE:
        return record(
            one ? access.GetMessage(message, &field) : access.GetRepeatedMessage(message, &field, item));
    }
    return {};
}

Value Reader::list(const pb::Message& message, const Field& field)
{
    const Value list = Value::list();
    const int count = message.GetReflection()->FieldSize(message, &field);
    for (int item = 0; item < count; ++item)
        list.push(single(message, field, item));
    return list;
}

}

// Even a plain lookup may build the pool or add to the prototypes, and nothing is locked here, so
// threads can't share a catalogue without a lock of their own.
struct Catalogue::Files {
    // None for names that no file describes; they are remembered too.
    const pb::Message* prototype(std::string_view name)
    {
        if (!built)
            built = std::make_unique<Built>(registered);
        if (const auto found = built->prototypes.find(name); found != built->prototypes.end())
            return found->second;
        const pb::Descriptor* descriptor = built->pool.FindMessageTypeByName(std::string(name));
        const pb::Message* message = descriptor ? built->factory.GetPrototype(descriptor) : nullptr;
        // An unknown name is stored with null, so asking again costs no search in the pool. That
        // holds until the next registerFile drops all of Built.
        built->prototypes.emplace(name, message);
        return message;
    }

    void add(const pb::FileDescriptorProto& file)
    {
        for (pb::FileDescriptorProto& known : registered) {
            if (known.name() == file.name()) {
                // Takes the old file's place, as the database would refuse two files of one name.
                known = file;
                return;
            }
        }
        registered.push_back(file);
    }

    std::vector<pb::FileDescriptorProto> registered;
    std::unique_ptr<Built> built;
};

Catalogue::Catalogue()
    : files(std::make_unique<Files>())
{
}

Catalogue::~Catalogue() = default;
Catalogue& Catalogue::operator=(Catalogue&&) noexcept = default;

bool Catalogue::registerFile(std::string_view bytes)
{
    const int size = int(bytes.size());
    pb::FileDescriptorSet set;
    pb::FileDescriptorProto file;
    // A single file begins with its name, which can't be read as a file of a set.
    if (set.ParseFromArray(bytes.data(), size) && set.file_size() > 0 && !set.file(0).name().empty()) {
        for (const pb::FileDescriptorProto& member : set.file())
            files->add(member);
    } else if (file.ParseFromArray(bytes.data(), size) && !file.name().empty()) {
        files->add(file);
    } else {
        return false;
    }
    // Names looked up in vain may exist now, and a replaced file may have changed its types.
    // Prototypes handed out earlier are gone with this.
    files->built.reset();
    return true;
}

bool Catalogue::isKnown(std::string_view name)
{
    return files->prototype(name) != nullptr;
}

std::string Catalogue::encode(std::string_view name, const Value& fields)
{
    const pb::Message* known = files->prototype(name);
    if (!known)
        throw std::runtime_error("no descriptor for the message " + std::string(name));
    const std::unique_ptr<pb::Message> message(known->New());
    fill(*message, fields);
    if (!message->IsInitialized())
        throw std::runtime_error(message->GetTypeName() + " lacks " + message->InitializationErrorString());
    return message->SerializeAsString();
}

std::optional<Value> Catalogue::decode(std::string_view name, std::string_view bytes)
{
    const pb::Message* known = files->prototype(name);
    if (!known)
        return std::nullopt;
    pb::Arena memory; // for all parts at once
    // Belongs to the arena, which frees it with all its parts on return, so it must not be
    // deleted.
    pb::Message* const message = known->New(&memory);
    // Partial parsing doesn't check required fields; IsInitialized does, so missing ones give none
    // just as damaged bytes do.
    if (!message->ParsePartialFromArray(bytes.data(), int(bytes.size())) || !message->IsInitialized())
        return std::nullopt;
    return Reader().record(*message);
}

namespace {

Catalogue& client()
{
    static Catalogue catalogue;
    return catalogue;
}

}

bool registerFile(std::string_view bytes)
{
    return client().registerFile(bytes);
}

void forgetAll()
{
    client() = Catalogue();
}

bool isKnown(std::string_view name)
{
    return client().isKnown(name);
}

std::optional<std::string> encode(std::string_view name, const Value& fields)
{
    try {
        return client().encode(name, fields);
    } catch (const std::runtime_error& error) {
        errors::report(std::string("encoding a message: ") + error.what());
        return std::nullopt;
    }
}

std::optional<Value> decode(std::string_view name, std::string_view bytes)
{
    return client().decode(name, bytes);
}

double number64(const Value& value)
{
    // The text doesn't tell signed from unsigned and is taken as signed: eight bytes of 0xFF give
    // -1. Beyond 2^53 the double may round: 9007199254740993 becomes 9007199254740992.
    if (value.kind() == Value::Kind::text && value.bytes().size() == 8)
        return double(std::int64_t(fromEightBytes(value.bytes())));
    return value.number();
}

std::string decimal64(const Value& value)
{
    // Keeps every digit where number64 would round: 9007199254740993 stays as it is, and integerOf
    // can read that text back.
    if (value.kind() == Value::Kind::text && value.bytes().size() == 8)
        return std::to_string(std::int64_t(fromEightBytes(value.bytes())));
    return value.text();
}

}
