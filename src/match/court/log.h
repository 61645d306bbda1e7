// What happens on the court, for the log of debug builds.
#pragma once

#include <initializer_list>
#include <string_view>

#include "core/log.h"
#include "core/text.h"

namespace court {

template <class... Numbers> void log(std::string_view format, Numbers... numbers)
{
    if constexpr (sizeof...(numbers) == 0)
        logging::write(format);
    else
        logging::write(text::format(format, {Value(numbers)...}));
}

}
