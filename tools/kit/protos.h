// The server's message descriptors, compiled from assets/proto/, and "proto_list.txt" with their names.
#pragma once

#include <string>
#include <vector>

#include "package.h"

namespace protos {

std::vector<Product> products(const std::string& assets);

}
