// Puts a list in order where equal elements can occur. It is not stable, and which of equal elements
// comes first decides matches, so no other sort may stand in for it.
#pragma once

#include <cstddef>
#include <span>
#include <utility>

namespace simulation {

template <class Element, class Less> void engineSort(std::span<Element> list, const Less& less)
{
    if (list.size() < 2)
        return;
    std::size_t low = 0;
    std::size_t high = list.size() - 1;
    while (low < high) {
        if (less(list[high], list[low]))
            std::swap(list[low], list[high]);
        if (high - low == 1)
            return;

        const std::size_t middle = (low + high) / 2;
        if (less(list[middle], list[low]))
            std::swap(list[middle], list[low]);
        else if (less(list[high], list[middle]))
            std::swap(list[middle], list[high]);
        if (high - low == 2)
            return;

        const Element pivot = list[middle];
        std::swap(list[middle], list[high - 1]);
        std::size_t i = low;
        std::size_t j = high - 1;
        // The bounds only matter to comparisons that contradict themselves.
        while (true) {
            do
                ++i;
            while (i < high && less(list[i], pivot));
            do
                --j;
            while (j > low && less(pivot, list[j]));
            if (j < i)
                break;
            std::swap(list[i], list[j]);
        }
        std::swap(list[high - 1], list[i]);

        if (i - low < high - i) {
            engineSort(list.subspan(low, i - low), less);
            low = i + 1;
        } else {
            engineSort(list.subspan(i + 1, high - i), less);
            high = i - 1;
        }
    }
}

}
