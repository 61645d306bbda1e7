// A map put together from tiles, with named places on it.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/pictures/picture.h"
#include "engine/stage/node.h"

// As large as the whole map; what is added stands on it at map coordinates.
class TileMap : public Node {
public:
    struct Object {
        std::string name;
        Rect area; // y up
    };

    // None when the file is missing or damaged, with a log line.
    static std::shared_ptr<TileMap> load(std::string_view file);

    const std::vector<Object>& objects(std::string_view group) const; // empty for an unknown group
    Node* piece(std::string_view object) const; // what is drawn for it, to be hidden or moved

    void draw(Painter& painter) override;

private:
    struct Tile {
        std::size_t picture;
        Rect area;
    };
    class Reader;

    std::vector<Picture> pictures;
    std::vector<Tile> tiles; // of all layers, in drawing order
    std::map<std::string, std::vector<Object>, std::less<>> groups;
    std::map<std::string, std::weak_ptr<Node>, std::less<>> pieces;
};

// The ".tmx" file (XML; lengths in points, y down):
//   <map width="30" height="20" tilewidth="64" tileheight="64">       in tiles; the size of one
//     <tileset firstgid="1" tilewidth="64" tileheight="64" margin="0" spacing="2">
//       <image source="land.png"/></tileset>                          cut into tiles 1, 2, ... row by row
//     <tileset firstgid="500"><tile id="0"><image source="cloud.png"/></tile></tileset>   whole pictures
//     <layer name="land"><data encoding="csv">1,2,0, ...</data></layer>          0 is no tile
//     <objectgroup name="cloud">
//       <object name="10011" gid="500" x="64" y="128"/>               a drawn piece; y is its lower edge
//       <object name="1001" x="64" y="64" width="90" height="80"/>    a place; y is its upper edge
//     </objectgroup></map>
