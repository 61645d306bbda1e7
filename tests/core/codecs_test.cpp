/*
 * Checks each codec against known pairs, then with damaged input. The decoders for Base64 and zlib
 * are strict and give none for anything not whole, while the one for URLs leaves what it can't
 * read as it stands.
 */
#include "core/codecs.h"

#include <gtest/gtest.h>

TEST(Codecs, Md5IsLowerCaseHexadecimal)
{
    EXPECT_EQ(codecs::md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(codecs::md5("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
}

TEST(Codecs, Base64)
{
    struct {
        std::string_view bytes;
        const char* text;
    } const rows[] = {{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xff\xfe\xfb", "//77"}};
    for (const auto& row : rows) {
        EXPECT_EQ(codecs::toBase64(row.bytes), row.text);
        EXPECT_EQ(codecs::fromBase64(row.text), row.bytes);
    }
    // "Zh==" has the right shape, but the bits left over after its one byte aren't zero, so no
    // encoder would write it.
    for (const char* damaged : {"Zg", "Zg=", "Z===", "====", "Zm9v\n", "Zm 9v===", "Zh==", "Zg==Zg=="})
        EXPECT_FALSE(codecs::fromBase64(damaged)) << damaged;

    // 7,000,001 leaves 2 when divided by 3, so the long text ends in padding too.
    std::string large(7'000'001, '\0');
    for (std::size_t n = 0; n < large.size(); ++n)
        large[n] = char(n * 31 >> 3);
    const std::string text = codecs::toBase64(large);
    EXPECT_EQ(text.find_first_of("\r\n"), text.npos);
    EXPECT_TRUE(codecs::fromBase64(text) == large);
}

TEST(Codecs, UrlEscapes)
{
    EXPECT_EQ(codecs::urlEncode("a-b._~ 1/中&="), "a-b._~%201%2F%E4%B8%AD%26%3D");
    // Hexadecimal digits count in either case, and a plus sign stays one.
    EXPECT_EQ(codecs::urlDecode("a%20b+%e4%B8%AD"), "a b+中");
    EXPECT_EQ(codecs::urlDecode("100%, %zz %4"), "100%, %zz %4");
    EXPECT_EQ(codecs::urlDecode("%41"), "A");
}

TEST(Codecs, ZlibStreamsComeBackWholeOrNotAtAll)
{
    const std::string table(3'000'000, 'x');
    const std::string stream = codecs::deflate(table);
    EXPECT_LT(stream.size(), 10'000u);
    EXPECT_TRUE(codecs::inflate(stream) == table);
    // The limit is inclusive: the exact size passes, one byte less is refused.
    EXPECT_TRUE(codecs::inflate(stream, table.size()) == table);
    EXPECT_FALSE(codecs::inflate(stream, table.size() - 1));
    EXPECT_EQ(codecs::inflate(codecs::deflate("")), "");

    EXPECT_FALSE(codecs::inflate(""));
    EXPECT_FALSE(codecs::inflate("no stream"));
    EXPECT_FALSE(codecs::inflate(stream.substr(0, stream.size() - 1)));
    EXPECT_FALSE(codecs::inflate(stream + "x"));
    std::string damaged = stream;
    damaged.back() ^= 1; // its checksum
    EXPECT_FALSE(codecs::inflate(damaged));
}
