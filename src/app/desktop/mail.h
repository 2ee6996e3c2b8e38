#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "core/Result.h"

class QObject;

struct Mail {
    std::string to;  // may be empty, like the body
    std::string subject;
    std::string body;
    std::filesystem::path attachment;  // its name is the one that the mail shows
};

/// Where to write an attachment of this name. Each has a folder of its own, for a day: a mail
/// program may read it late, when the next mail is under way.
std::filesystem::path newAttachment(const std::string& name);

/// Opens a new mail in the player's mail program, without holding up the main thread. `done` is
/// called once, while `context` lives: it fails without a mail program, or when that gives up at
/// once. Whether the player sends the mail, nobody tells.
void composeMail(const Mail& mail, QObject* context, std::function<void(Result<void>)> done);
