// Exchanges a piece of equipment, or fragments of one, for the same in the make of another position:
//
//     SceneManager::openLayer("equip_change_layer", {{"equip_id", piece}}, answer);
//     SceneManager::openLayer("equip_change_layer", {{"id", fragments}}, answer);
//
// When they have been exchanged it answers with what the piece has become, {equip_id, equip_template_id}, or
// with true for fragments. What is kept of them and of the wearer has changed by then.
#pragma once

#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/basic_layer.h"

class EquipChangeLayer : public BasicLayer {
public:
    EquipChangeLayer(const Value& source, SceneManager::Answer upfun);

private:
    Value record() const; // of the piece, as it is kept now
    void showSource();
    void showCount(const Node& box) const;
    void showTarget(const Value& target);
    bool isOutOfPlace(const Value& equipment) const;

    void showinfo(const Value& target);
    void exchange(const Value& target, int count);
    bool exchangePiece(const Value& target);
    bool exchangeFragments(const Value& target, int count);

    const Value piece;     // its id; nothing for fragments
    const Value id;        // of its kind, or of the fragments
    const double held = 0; // fragments
    const SceneManager::Answer upfun;
};
