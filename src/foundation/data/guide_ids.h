// Some of the popups that tell of something new, by the numbers that tutorial/guide_layer.cpp knows them by.
#pragma once

namespace guide_ids {

inline constexpr int firstEquipment = 10003, newCard = 10004, starUp = 10008;

}
