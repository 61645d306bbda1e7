// Sheets: images that hold many pictures, their frames. What their ".plist" files say stands below.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/pictures/picture.h"

namespace sheets {

// False when the hook skips it or it is damaged, with a log line. Loading a sheet again does nothing.
bool load(std::string_view plist);
void remove(std::string_view plist);
std::vector<std::string> frames(std::string_view plist);
// Of all sheets; where several have a frame of that name, of the one that was loaded last.
std::optional<Picture> frame(std::string_view name);
// Sees every sheet load; answering false skips it.
void setHook(std::function<bool(std::string_view plist)> hook);

}

// A ".plist" file is a property list:
//   <plist><dict>
//     <key>picture</key><string>Mail.png</string>        beside the list, else found as any picture is
//     <key>frames</key><dict>
//       <key>coin.png</key><dict>
//         <key>area</key><string>2 2 60 40</string>        x, y, width, height as stored, from the upper left
//         <key>rotated</key><true/>                          stored turned by 90 degrees clockwise
//         <key>trim</key><string>0 -3</string>               the stored part's centre from the whole's, y up
//         <key>size</key><string>64 48</string>              of the whole, with the borders that were trimmed
//       </dict></dict></dict></plist>
// Only "area" is needed. A clear pixel between frames keeps neighbours out when they are drawn scaled.
