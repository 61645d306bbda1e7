/*
 * Feeds the reader streams that frames::write made, and damaged ones, and checks what comes out.
 * Bytes go in through add(), and next() hands out one message at a time until it gives none. That
 * means either that more bytes are needed or that the stream is broken, which isBroken() tells
 * apart.
 */
#include "core/frames.h"

#include <random>

#include <gtest/gtest.h>

using frames::Direction;
using frames::Reader;
using std::string_literals::operator""s;

TEST(Frames, MessagesArriveHoweverTheStreamIsCut)
{
    for (const Direction direction : {Direction::toServer, Direction::toClient}) {
        const std::string stream = *frames::write(direction, "login.LoginGameRes", "\0body\xff"s)
            + *frames::write(direction, "user.Push", "");
        Reader reader(direction);
        std::vector<std::string> seen;
        for (const char byte : stream) {
            reader.add({&byte, 1});
            while (const auto message = reader.next())
                seen.push_back(message->name + "|" + message->body);
        }
        EXPECT_EQ(seen, (std::vector{"login.LoginGameRes|\0body\xff"s, "user.Push|"s}));

        reader.add(stream);
        EXPECT_EQ(reader.next()->name, "login.LoginGameRes");
        EXPECT_EQ(reader.next()->name, "user.Push"); // the second one stayed in the buffer
        EXPECT_FALSE(reader.next());
    }
}

TEST(Frames, FramesToTheClientHaveTheKnownForm)
{
    // Nine bytes in all: two of length, low byte first and counting themselves, one for the name's
    // size, three of name, a zero and two of body. The size is 4, one more than the name has. The
    // literal ends before "a.B" because \x04a would be read as a single escape.
    EXPECT_EQ(frames::write(Direction::toClient, "a.B", "xy"), "\x09\x00\x04"s + "a.B" + "\x00"s + "xy");
}

TEST(Frames, LongMessagesGoDeflated)
{
    std::mt19937 random(1);
    std::string list, noise;
    while (list.size() < 300'000)
        list += "player " + std::to_string(random() % 1000) + ";";
    while (noise.size() < 100'000)
        noise += char(random());
    // Both bodies exceed 65535, the most that two bytes of length can say. The list repeats itself
    // and shrinks below that; random bytes don't, so they can go only to the server.
    for (const auto& [direction, body] :
        {std::pair{Direction::toServer, noise}, {Direction::toClient, list}}) {
        Reader reader(direction);
        reader.add(frames::write(direction, "battle.EndRes", body).value());
        EXPECT_EQ(reader.next().value().body, body);
    }
    EXPECT_FALSE(frames::write(Direction::toClient, "battle.EndRes", noise))
        << "only requests may be so long";
    // One more than 255 doesn't fit into the single byte for the name's size.
    EXPECT_FALSE(frames::write(Direction::toClient, std::string(255, 'n'), ""));
    EXPECT_FALSE(frames::write(Direction::toClient, "", "body"));
}

TEST(Frames, GarbageNeverHangsTheReader)
{
    const std::string good = *frames::write(Direction::toClient, "a.B", "");
    Reader reader(Direction::toClient);
    // Lengths that can't be, as they count themselves; whole frames without a message; a name beyond its
    // frame; a name that is none, long before the end of its frame; a body that isn't deflated as it says.
    for (const std::string& bad : {"\x00\x00"s, "\x01\x00"s, "\x02\x00"s, "\x03\x00\x00"s,
             "\x04\x00\xff\x00"s, "\xff\xff\x09\x00\x04"s, "\x07\x00\x02x\x01yy"s}) {
        // The good frame behind the damage must not come out: a broken reader stays broken until
        // clear().
        reader.add(good + bad + good);
        EXPECT_TRUE(reader.next());
        EXPECT_FALSE(reader.isBroken());
        EXPECT_FALSE(reader.next());
        EXPECT_TRUE(reader.isBroken());
        reader.clear();
    }
    reader.add(good);
    EXPECT_TRUE(reader.next());

    std::mt19937 random(1);
    for (int round = 0; round < 2000; ++round) {
        std::string noise(random() % 200, '\0');
        // Odd rounds use only the bytes 0 to 7, which give short, possible lengths and so lead the
        // reader deeper into a frame.
        for (char& byte : noise)
            byte = char(random() % (round % 2 ? 8 : 256));
        Reader noisy(round % 3 ? Direction::toClient : Direction::toServer);
        noisy.add(noise);
        while (noisy.next()) { }
    }
}
