/*
 * Builds descriptors of two small protobuf files in code, registers them and sends records through
 * encode and decode. The registry is shared by the whole process, so the fixture empties it before
 * and after each test. Whatever encode or registerFile reports ends up in the fixture's error,
 * where the tests look for the name of the field at fault. No syntax is set in the descriptors,
 * which makes them proto2: fields can be required, and an absent one differs from a zero.
 */
#include "core/messages.h"

#include <google/protobuf/descriptor.pb.h>
#include <gtest/gtest.h>

#include "core/log.h"

using std::string_literals::operator""s;

namespace {

using google::protobuf::FieldDescriptorProto;
using google::protobuf::FileDescriptorProto;
using google::protobuf::FileDescriptorSet;

void addField(google::protobuf::DescriptorProto& message, const char* name, FieldDescriptorProto::Type type,
    FieldDescriptorProto::Label label = FieldDescriptorProto::LABEL_OPTIONAL, const char* typeName = nullptr)
{
    FieldDescriptorProto& field = *message.add_field();
    field.set_name(name);
    // The new field is already counted, so fields get the numbers 1, 2, 3 in the order of the
    // calls. Moving a call changes the bytes on the wire.
    field.set_number(message.field_size());
    field.set_type(type);
    field.set_label(label);
    if (typeName)
        field.set_type_name(typeName);
}

FileDescriptorProto file(const char* name, const char* package)
{
    FileDescriptorProto result;
    result.set_name(name);
    result.set_package(package);
    return result;
}

FileDescriptorProto commonFile()
{
    FileDescriptorProto result = file("common.proto", "common");
    auto& kind = *result.add_enum_type();
    kind.set_name("CURRENCY");
    for (const char* name : {"GEM", "GOLD"}) {
        auto& value = *kind.add_value();
        value.set_name(name);
        // Gives GEM 10 and GOLD 20. The gaps leave numbers such as 3 that belong to no name, which
        // a test below relies on.
        value.set_number(kind.value_size() * 10);
    }
    auto& item = *result.add_message_type();
    item.set_name("Item");
    // The only required field: an Item without it can be neither encoded nor decoded.
    addField(item, "id", FieldDescriptorProto::TYPE_INT32, FieldDescriptorProto::LABEL_REQUIRED);
    addField(item, "kind", FieldDescriptorProto::TYPE_ENUM, FieldDescriptorProto::LABEL_OPTIONAL,
        ".common.CURRENCY");
    return result;
}

FileDescriptorProto mailFile()
{
    constexpr auto repeated = FieldDescriptorProto::LABEL_REPEATED;
    FileDescriptorProto result = file("mail.proto", "mail");
    // Needed for the .common types below: a file may use only types from files that it names.
    result.add_dependency("common.proto");
    auto& message = *result.add_message_type();
    message.set_name("GetMailRes");
    addField(message, "user_id", FieldDescriptorProto::TYPE_UINT64);
    addField(message, "balance", FieldDescriptorProto::TYPE_SINT64);
    addField(message, "result_id", FieldDescriptorProto::TYPE_UINT32);
    addField(message, "decription", FieldDescriptorProto::TYPE_STRING);
    addField(message, "report", FieldDescriptorProto::TYPE_BYTES);
    addField(message, "read", FieldDescriptorProto::TYPE_BOOL);
    addField(message, "rate", FieldDescriptorProto::TYPE_FLOAT);
    addField(message, "score", FieldDescriptorProto::TYPE_DOUBLE);
    addField(message, "kind", FieldDescriptorProto::TYPE_ENUM, FieldDescriptorProto::LABEL_OPTIONAL,
        ".common.CURRENCY");
    addField(message, "first", FieldDescriptorProto::TYPE_MESSAGE, FieldDescriptorProto::LABEL_OPTIONAL,
        ".common.Item");
    addField(message, "items", FieldDescriptorProto::TYPE_MESSAGE, repeated, ".common.Item");
    addField(message, "ids", FieldDescriptorProto::TYPE_INT64, repeated);
    addField(message, "names", FieldDescriptorProto::TYPE_STRING, repeated);
    return result;
}

class MessagesTest : public testing::Test {
protected:
    MessagesTest()
    {
        // Clears what an earlier test may have registered, so that each one starts with just these
        // two files.
        messages::forgetAll();
        errors::setHook([this](const std::string& what) { error = what; });
        EXPECT_TRUE(messages::registerFile(commonFile().SerializeAsString()));
        EXPECT_TRUE(messages::registerFile(mailFile().SerializeAsString()));
    }
    ~MessagesTest() override
    {
        // The hook points into this object, so it goes first.
        errors::setHook({});
        messages::forgetAll();
    }

    // Encodes and decodes again. Both results are used unchecked, so pass only fields that encode
    // accepts.
    static Value echo(const Value& fields)
    {
        return *messages::decode("mail.GetMailRes", *messages::encode("mail.GetMailRes", fields));
    }

    std::string error;
};

}

TEST_F(MessagesTest, EveryKindOfFieldComesBack)
{
    // 64-bit fields take a number, eight raw bytes or decimal digits. Digits are needed for
    // 9007199254740993, which is 2^53 + 1 and has no exact double. "12345678" is eight bytes long
    // as well, but is read as digits. An enum takes its name or its number.
    const Value seen = echo({
        {"user_id", 123456},
        {"balance", -2},
        {"result_id", 4000000000.0},
        {"decription", "签到"},
        {"report", "\0\xff"s},
        {"read", true},
        {"rate", 0.5},
        {"score", 1.25},
        {"kind", "GOLD"},
        {"first", {{"id", 7}, {"kind", 10}}},
        {"items", Value::list({{{"id", 1}}, {{"id", 2}}})},
        {"ids", Value::list({1, "\0\0\0\0\0\1\xe2\x40"s, "9007199254740993", "12345678"})},
        {"names", Value::list({"a", ""})},
    });
    // 64-bit values come back as eight bytes, highest first, whatever form they went in as: 123456
    // is 0x01E240 and so ends in 01 E2 40, and -2 is its two's complement. An enum comes back by
    // name, so 10 becomes GEM.
    EXPECT_EQ(seen,
        (Value{
            {"user_id", "\0\0\0\0\0\1\xe2\x40"s},
            {"balance", "\xff\xff\xff\xff\xff\xff\xff\xfe"s},
            {"result_id", 4000000000.0},
            {"decription", "签到"},
            {"report", "\0\xff"s},
            {"read", true},
            {"rate", 0.5},
            {"score", 1.25},
            {"kind", "GOLD"},
            {"first", {{"id", 7}, {"kind", "GEM"}}},
            {"items", Value::list({{{"id", 1}}, {{"id", 2}}})},
            {"ids",
                Value::list({"\0\0\0\0\0\0\0\1"s, "\0\0\0\0\0\1\xe2\x40"s, "\0\x20\0\0\0\0\0\1"s,
                    "\0\0\0\0\0\xbc\x61\x4e"s})},
            {"names", Value::list({"a", ""})},
        }));
    // number64 turns the eight bytes back into a number, with the sign for -2.
    EXPECT_EQ(messages::number64(seen["user_id"]), 123456);
    EXPECT_EQ(messages::number64(seen["balance"]), -2);
}

TEST_F(MessagesTest, AbsentAndZeroDiffer)
{
    const Value nothing = echo(Value::record());
    // Absent single fields leave no trace, but a repeated field always comes back as a list, since
    // the wire can't tell an empty one from a missing one.
    EXPECT_EQ(nothing, (Value{{"items", Value::list()}, {"ids", Value::list()}, {"names", Value::list()}}));

    // An empty record is accepted where a list is expected.
    const Value zeros
        = echo({{"result_id", 0}, {"decription", ""}, {"read", false}, {"items", Value::record()}});
    EXPECT_TRUE(zeros.has("result_id") && zeros.has("decription") && zeros.has("read"));
    EXPECT_EQ(zeros["result_id"], Value(0));
}

TEST_F(MessagesTest, ChangingARecordOfAListChangesNoOther)
{
    const Value items
        = echo({{"items", Value::list({{{"id", 1}}, {{"id", 2}, {"kind", 10}}, {{"id", 3}}})}})["items"];
    // Lists count from 1, so this is the record with id 1. Its neighbours came from the same
    // message type and must keep their fields, even when this one gains a field and loses another.
    items.at(1).set("num", 5);
    items.at(1).set("id", {});
    EXPECT_EQ(items, Value::list({{{"num", 5}}, {{"id", 2}, {"kind", "GEM"}}, {{"id", 3}}}));
}

TEST_F(MessagesTest, WhatDoesNotFitIsRefusedAndNamed)
{
    const std::string message = "mail.GetMailRes";
    struct Row {
        Value fields;
        std::string named;
    };
    // In turn: an unknown field, three values that a uint32 can't hold, an enum name and an enum
    // number that don't exist, a required field missing inside a record, and three values of the
    // wrong shape. For the nested one the report gives the whole path, first.id.
    for (const Row& row : {
             Row{{{"description", "x"}}, "description"},
             Row{{{"result_id", -1}}, "result_id"},
             Row{{{"result_id", 1e10}}, "result_id"},
             Row{{{"result_id", "many"}}, "result_id"},
             Row{{{"kind", "SILVER"}}, "kind"},
             Row{{{"kind", 3}}, "kind"},
             Row{{{"first", Value::record()}}, "first.id"},
             Row{{{"first", 5}}, "first"},
             Row{{{"names", "a"}}, "names"},
             Row{{{"score", Value::list({1})}}, "score"},
         }) {
        EXPECT_FALSE(messages::encode(message, row.fields)) << row.named;
        // The hook keeps the latest report, so a failed encode has to name its field there.
        EXPECT_NE(error.find(row.named), std::string::npos) << error;
    }
    EXPECT_FALSE(messages::encode("mail.NoSuchReq", Value::record()));
    EXPECT_NE(error.find("mail.NoSuchReq"), std::string::npos);
}

TEST_F(MessagesTest, DamagedBytesGiveNone)
{
    const std::string sound
        = *messages::encode("mail.GetMailRes", {{"decription", "text"}, {"first", {{"id", 1}}}});
    // The nested record comes last, so cutting one byte leaves it shorter than its stated length.
    EXPECT_FALSE(messages::decode("mail.GetMailRes", sound.substr(0, sound.size() - 1)));
    // Each of these bytes says that the number goes on, so not even the first field tag ends.
    EXPECT_FALSE(messages::decode("mail.GetMailRes", "\xff\xff\xff\xff\xff"));
    EXPECT_FALSE(messages::decode("common.Item", "")); // lacks what it must have
    EXPECT_FALSE(messages::decode("mail.NoSuchRes", sound));
}

TEST_F(MessagesTest, FilesComeInAnyFormAndOrderAndReplaceOlderOnes)
{
    messages::forgetAll();
    EXPECT_FALSE(messages::isKnown("mail.GetMailRes"));
    FileDescriptorSet set;
    *set.add_file() = mailFile(); // before the one that it needs
    *set.add_file() = commonFile();
    EXPECT_TRUE(messages::registerFile(set.SerializeAsString()));
    EXPECT_TRUE(messages::isKnown("mail.GetMailRes"));

    // The file keeps its name mail.proto and thereby replaces the registered one whole: the old
    // message is gone, not merely joined by the new one.
    FileDescriptorProto updated = mailFile();
    updated.mutable_message_type(0)->set_name("MailPush");
    EXPECT_TRUE(messages::registerFile(updated.SerializeAsString()));
    EXPECT_TRUE(messages::isKnown("mail.MailPush"));
    EXPECT_FALSE(messages::isKnown("mail.GetMailRes"));

    EXPECT_FALSE(messages::registerFile(""));
    EXPECT_FALSE(messages::registerFile("[\"mail.pb\"]"));
}
