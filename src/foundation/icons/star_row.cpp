/*
 * Shows the first `count` stars and hides the rest: 3 leaves stars 1 to 3 visible.
 */
#include "foundation/icons/star_row.h"

#include "engine/widgets/widget.h"

void star_row::show(const Node& holder, const Value& count, const Names& names)
{
    int star = 0;
    for (const std::string_view name : names)
        holder.maybe<Widget>(name).setVisible(++star <= count.integer());
}
