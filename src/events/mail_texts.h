// What mails say. Those that the server writes by itself name a template of the table `mail` in their title,
// and what is to be put into it: "10003|somebody|12".
#pragma once

#include <string>

#include "core/value.h"

namespace mail_texts {

std::string title(const Value& mail); // {mail_type, mail_title}, from the list or with its content
std::string text(const Value& mail);  // {mail_type, mail_title, mail_content}

}
