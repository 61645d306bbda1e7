/*
 * Reads a tile map from its XML file and draws it. TileMap::load hands a new map to a Reader,
 * which cuts the tile sets into pictures, then turns the layers into placed tiles and the objects
 * into named areas and sprites. Tiles refer to pictures by index, and file ids are needed only
 * while reading. The file counts y downwards and the map upwards, so each position is turned over
 * on the way in. A fault in the file is thrown as a runtime_error, and load answers it with a log
 * line and no map.
 */
#include "engine/sprites/tile_map.h"

#include <charconv>
#include <cmath>
#include <stdexcept>

#include <pugixml.hpp>

#include "core/files.h"
#include "core/log.h"
#include "engine/pictures/painter.h"
#include "engine/sprites/sprite.h"

namespace {

constexpr std::size_t largestFile = 64 << 20;
constexpr int mostTilesAcross = 4096;
constexpr int largestTile = 4096;
constexpr std::size_t mostPictures = 65536;

int whole(pugi::xml_node node, const char* attribute, int least, int most)
{
    // A missing attribute reads as one below the least value, so it fails the same check as a
    // value out of range.
    const int value = node.attribute(attribute).as_int(least - 1);
    if (value < least || value > most)
        throw std::runtime_error(std::string(node.name()) + " needs a " + attribute + " from "
            + std::to_string(least) + " to " + std::to_string(most));
    return value;
}

double length(pugi::xml_node node, const char* attribute)
{
    const double value = node.attribute(attribute).as_double();
    // Written as a negated comparison so that NaN fails too. A missing attribute reads as 0 and
    // passes.
    if (!(std::abs(value) < 1e6))
        throw std::runtime_error("an object's " + std::string(attribute) + " is no length");
    return value;
}

}

// Fills a new map. What is wrong with the file is thrown.
class TileMap::Reader {
public:
    Reader(TileMap& into, std::string_view name)
        : map(into)
        , file(name)
    {
    }

    void read(pugi::xml_node root)
    {
        columns = whole(root, "width", 1, mostTilesAcross);
        rows = whole(root, "height", 1, mostTilesAcross);
        tile = {double(whole(root, "tilewidth", 1, largestTile)),
            double(whole(root, "tileheight", 1, largestTile))};
        // The size must stand before the objects are read, since they measure their y from the
        // map's height. The tile sets must come before both layers and objects, which look up
        // their ids.
        map.setSize({columns * tile.width, rows * tile.height});
        for (const pugi::xml_node set : root.children("tileset"))
            readTileSet(set);
        for (const pugi::xml_node layer : root.children("layer"))
            if (layer.attribute("visible").as_bool(true))
                readLayer(layer);
        // Groups of the same name are joined into one list. A group without objects makes no
        // entry, and objects() answers it like an unknown one.
        for (const pugi::xml_node group : root.children("objectgroup"))
            for (const pugi::xml_node object : group.children("object"))
                readObject(object, map.groups[group.attribute("name").value()]);
    }

private:
    void readTileSet(pugi::xml_node set)
    {
        const int first = whole(set, "firstgid", 1, 1 << 24);
        if (const pugi::xml_node image = set.child("image"))
            cut(set, image, first);
        // A picture of its own replaces one cut from the sheet under the same id. Tile elements
        // without an image are passed over.
        for (const pugi::xml_node single : set.children("tile"))
            if (const TexturePtr texture = load(single.child("image")))
                add(first + whole(single, "id", 0, 1 << 24), texture, {{0, 0}, texture->size()});
    }

    TexturePtr load(pugi::xml_node image) const
    {
        return image ? textures::loadBeside(file, image.attribute("source").value()) : nullptr;
    }

    void cut(pugi::xml_node set, pugi::xml_node image, int first)
    {
        const TexturePtr texture = load(image);
        if (!texture)
            return;
        const Size size{double(whole(set, "tilewidth", 1, largestTile)),
            double(whole(set, "tileheight", 1, largestTile))};
        const int margin = set.attribute("margin") ? whole(set, "margin", 0, largestTile) : 0;
        const int spacing = set.attribute("spacing") ? whole(set, "spacing", 0, largestTile) : 0;
        // Only whole tiles are cut. With 64-point tiles, no margin and a spacing of 2, a texture
        // 256 wide gives x = 0, 66 and 132; the next would end at 262. Ids count on along each
        // row.
        for (double y = margin; y + size.height <= texture->size().height; y += size.height + spacing)
            for (double x = margin; x + size.width <= texture->size().width; x += size.width + spacing)
                add(first++, texture, {{x, y}, size});
    }

    void add(int id, const TexturePtr& texture, const Rect& texels)
    {
        if (map.pictures.size() == mostPictures)
            throw std::runtime_error("it has too many tiles");
        // An index stays right when the vector grows, which a pointer into it would not.
        byId.insert_or_assign(id, map.pictures.size());
        map.pictures.push_back({texture, texels, false, {}, texels.size, ""});
    }

    void readLayer(pugi::xml_node layer)
    {
        const pugi::xml_node data = layer.child("data");
        if (data.attribute("encoding").value() != std::string_view("csv"))
            throw std::runtime_error(
                "layer " + std::string(layer.attribute("name").value()) + " is not stored as csv");
        const std::string_view text = data.text().get();
        const char* at = text.data();
        const char* const end = at + text.size();
        // Exactly columns * rows numbers are wanted, at most 4096 * 4096, which fits an int. Text
        // that ends early throws at the first missing place; anything after the last number is not
        // read.
        for (int place = 0; place < columns * rows; ++place) {
            while (at != end && (*at == ',' || *at == ' ' || *at == '\n' || *at == '\r' || *at == '\t'))
                ++at;
            int id = 0;
            // A number too large for an int is an error here as well as text that is no number.
            const auto [rest, error] = std::from_chars(at, end, id);
            if (error != std::errc())
                throw std::runtime_error("layer " + std::string(layer.attribute("name").value())
                    + " has no sound tile at place " + std::to_string(place + 1));
            at = rest;
            // Ids that no tile set has given, 0 among them, leave the place empty. Rows come from
            // the top: on a map of 30 by 20 tiles of 64 points, place 31 is column 1 of row 1, so
            // its lower left corner is at x = 64, y = (20 - 1 - 1) * 64 = 1152. The tile keeps its
            // picture's own size, so a picture larger than a cell reaches up and to the right.
            if (const auto known = byId.find(id); known != byId.end())
                map.tiles.push_back({known->second,
                    {{place % columns * tile.width, (rows - 1 - place / columns) * tile.height},
                        map.pictures[known->second].original}});
        }
    }

    void readObject(pugi::xml_node object, std::vector<Object>& group)
    {
        const std::string name = object.attribute("name").value();
        Rect area{{length(object, "x"), map.size().height - length(object, "y")},
            {length(object, "width"), length(object, "height")}};
        if (!object.attribute("gid")) {
            // A place gives its upper edge, so the origin moves down by its height: on a map 1280
            // high, y = 64 and a height of 80 give 1216, then 1136. A drawn piece already gives
            // its lower edge.
            area.origin.y -= area.size.height;
        } else if (const auto known = byId.find(object.attribute("gid").as_int()); known != byId.end()) {
            const Picture& picture = map.pictures[known->second];
            // An object without a width or a height takes both from its picture.
            if (area.size.width <= 0 || area.size.height <= 0)
                area.size = picture.original;
            auto& piece = map.make<Sprite>(picture);
            piece.setName(name);
            // Set after the sprite was made, because its constructor takes the picture's size.
            piece.setSize(area.size);
            piece.setPosition(area.centre());
            piece.setVisible(object.attribute("visible").as_bool(true));
            // The first piece of a name stays the one that piece() finds. The weak pointer does
            // not keep a removed piece alive.
            map.pieces.emplace(name, piece.weak_from_this());
        }
        group.push_back({name, area});
    }

    TileMap& map;
    std::string_view file;
    int columns = 0, rows = 0;
    Size tile;
    std::map<int, std::size_t> byId;
};

std::shared_ptr<TileMap> TileMap::load(std::string_view file)
{
    const std::optional<std::string> bytes = files::read(file);
    if (!bytes || bytes->size() > largestFile) {
        logging::write((bytes ? "too large a tile map: " : "there is no tile map ") + std::string(file));
        return nullptr;
    }
    try {
        pugi::xml_document document;
        if (const auto result = document.load_buffer(bytes->data(), bytes->size()); !result)
            throw std::runtime_error(
                std::string(result.description()) + " at byte " + std::to_string(result.offset));
        auto map = std::make_shared<TileMap>();
        map->setAnchor({0, 0});
        // A document without a map element gives an empty node here, whose missing width is then
        // thrown.
        Reader(*map, file).read(document.child("map"));
        return map;
    } catch (const std::runtime_error& error) {
        logging::write("tile map " + std::string(file) + " is damaged: " + error.what());
        return nullptr;
    }
}

const std::vector<TileMap::Object>& TileMap::objects(std::string_view group) const
{
    // Static, because the caller gets a reference that must outlive this call.
    static const std::vector<Object> none;
    const auto found = groups.find(group);
    return found == groups.end() ? none : found->second;
}

Node* TileMap::piece(std::string_view object) const
{
    const auto found = pieces.find(object);
    // Null for an unknown name and for a piece that no longer exists. The pointer holds no
    // ownership, so it is good only as long as the node lives.
    return found == pieces.end() ? nullptr : found->second.lock().get();
}

// Tiles out of view would cost the graphics card their memory.
void TileMap::draw(Painter& painter)
{
    for (const Tile& tile : tiles)
        if (painter.shows(tile.area))
            painter.picture(pictures[tile.picture], tile.area);
}
