/*
 * Feeds one hand-written atlas text to atlases::parse and compares the regions it yields, field by
 * field. The text runs through the awkward forms of the format in one go, so the order of its
 * pages and lines matters. A helper looks each region up by name and puts that name into every
 * failure message.
 */
#include "engine/pictures/atlas.h"

#include <gtest/gtest.h>

namespace {

// The ASSERT leaves just this helper when the name is missing, before the iterator is
// dereferenced; the caller goes on with its next region.
void expectRegion(const Atlas& atlas, std::string_view name, const AtlasRegion& expected)
{
    const auto found = atlas.find(name);
    ASSERT_NE(found, atlas.end()) << name;
    const AtlasRegion& region = found->second;
    EXPECT_EQ(region.image, expected.image) << name;
    EXPECT_EQ(region.rotated, expected.rotated) << name;
    EXPECT_EQ(region.corner, expected.corner) << name;
    EXPECT_EQ(region.size, expected.size) << name;
    EXPECT_EQ(region.original, expected.original) << name;
    EXPECT_EQ(region.offset, expected.offset) << name;
}

}

// As atlases are put together at run time: an empty line first, pages that are parted by several ones, and
// pages in front that replace regions of the atlas behind them.
TEST(AtlasTest, PagesInFrontReplaceRegions)
{
    // The second page differs from the first by its \r\n line ends and missing fields. "size:
    // 256,128" directly below a page name is a field of the page, while the unindented "size:
    // large" after a region is the name of the next region.
    const Atlas atlas = atlases::parse("\n"
                                       "head 1.png\n"
                                       "size: 44,60\n"
                                       "format: MARK_FOR_NON_PREMUL_ALPHA\n"
                                       "filter: Linear,Linear\n"
                                       "repeat: none\n"
                                       "head/head9_1\n"
                                       "  rotate: false\n"
                                       "  xy: 0, 0\n"
                                       "  size: 44, 60\n"
                                       "  orig: 44, 60\n"
                                       "  offset: 0, 0\n"
                                       "  index: -1\n"
                                       "\n\n \n"
                                       "hero.png\r\n"
                                       "size: 256,128\r\n"
                                       "head/head9_1\r\n"
                                       "  xy: 7,8\r\n"
                                       "  size: 9,9\r\n"
                                       "size: large\r\n"
                                       "  rotate: true\r\n"
                                       "  xy: 2,3\r\n"
                                       "  size: 20,30\r\n"
                                       "  orig: 24,32\r\n"
                                       "  offset: 4,1\r\n"
                                       "\r\n"
                                       "last.png\r\n"
                                       "last");
    // Four regions are listed, but head/head9_1 stands on two pages and counts once.
    EXPECT_EQ(atlas.size(), 3u);
    // The values of the first page win; 7,8 and 9,9 from hero.png are ignored.
    expectRegion(atlas, "head/head9_1", {"head 1.png", false, {0, 0}, {44, 60}, {44, 60}, {0, 0}});
    expectRegion(atlas, "size: large", {"hero.png", true, {2, 3}, {20, 30}, {24, 32}, {4, 1}});
    // A name that ends the text without a line break or fields still gives a region, with zeros
    // throughout.
    expectRegion(atlas, "last", {"last.png", false, {}, {}, {}, {}});
}
