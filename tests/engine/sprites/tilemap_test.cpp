/*
 * Checks that a tile map written as text can be drawn and asked for its objects and pieces. The
 * fixture writes the pictures, text wraps the given cells in a whole map, and the tests load it
 * and compare sizes, areas and points. The file counts y downwards from the top, the loaded map
 * upwards from its lower edge.
 */
#include "engine/sprites/tile_map.h"

#include "engine/support_pictures.h"

namespace {

class TileMapTest : public PicturesTest {
protected:
    TileMapTest()
    {
        // Two tiles with a clear column between them: the green one starts at 2 + 1 = 3.
        put("map/land.png", image(5, 2, {red, red, clear, green, green, red, red, clear, green, green}));
        put("map/cloud.png", image(3, 1, {white, white, white}));
    }

    // In the cells 1 is the red tile, 2 the green one and 0 none. The cloud's 107 is its set's
    // first number, 100, plus the tile's id, 7.
    static std::string text(const std::string& cells)
    {
        return R"(<map width="3" height="2" tilewidth="2" tileheight="2">
            <tileset firstgid="1" tilewidth="2" tileheight="2" spacing="1"><image source="land.png"/></tileset>
            <tileset firstgid="100"><tile id="7"><image source="cloud.png"/></tile></tileset>
            <layer name="land"><data encoding="csv">)"
            + cells + R"(</data></layer>
            <objectgroup name="cities"><object name="1001" x="2" y="0" width="2" height="1"/><object x="1" y="1"/></objectgroup>
            <objectgroup name="cloud"><object name="10011" gid="107" x="1" y="4"/></objectgroup></map>)";
    }
};

}

TEST_F(TileMapTest, LayersPlacesAndPieces)
{
    put("map/world.tmx", text("1,2,0,\n0,0,2"));
    const auto map = TileMap::load("map/world.tmx");
    ASSERT_TRUE(map) << log;
    EXPECT_EQ(map->size(), (Size{6, 4}));
    ASSERT_EQ(map->objects("cities").size(), 2u);
    EXPECT_EQ(map->objects("cities")[0].name, "1001");
    // The area is turned over: 4 - 0 - 1 = 3.
    EXPECT_EQ(map->objects("cities")[0].area, (Rect{{2, 3}, {2, 1}}));
    // For an object with a picture y is the lower edge, so 4 - 4 = 0. It has no size of its own
    // and takes the picture's, 3 x 1.
    EXPECT_EQ(map->objects("cloud")[0].area, (Rect{{1, 0}, {3, 1}}));
    EXPECT_TRUE(map->objects("none").empty());

    auto& marker = map->make<Sprite>(pictureOf(image(1, 1, {blue})));
    marker.setPosition(5.5, 3.5);
    Pixels pixels = drawn(*map, 6, 4);
    EXPECT_EQ(at(pixels, 0, 2), red);
    EXPECT_EQ(at(pixels, 3, 3), green);
    EXPECT_EQ(at(pixels, 4, 2), clear);
    EXPECT_EQ(at(pixels, 5, 1), green);
    EXPECT_EQ(at(pixels, 5, 3), blue);
    EXPECT_EQ(at(pixels, 1, 0), white);

    ASSERT_TRUE(map->piece("10011"));
    // An object without a picture has no piece.
    EXPECT_FALSE(map->piece("1001"));
    map->piece("10011")->setVisible(false);
    EXPECT_EQ(at(drawn(*map, 6, 4), 1, 0), clear);
}

TEST_F(TileMapTest, DamagedMapsAnswerNoneAndAreNamedInTheLog)
{
    // The last map would have about 1e18 cells, so its size must be refused before room is made
    // for them.
    const std::string cases[] = {"", "<map", "<map width=\"3\"/>", text("1,2,0,0"), text("1,2,0,0,x,2"),
        "<map width=\"999999999\" height=\"999999999\" tilewidth=\"2\" tileheight=\"2\"/>"};
    for (const std::string& damaged : cases) {
        log.clear();
        put("bad.tmx", damaged);
        EXPECT_FALSE(TileMap::load("bad.tmx")) << damaged;
        EXPECT_NE(log.find("bad.tmx"), std::string::npos);
    }
    EXPECT_FALSE(TileMap::load("missing.tmx"));
}
