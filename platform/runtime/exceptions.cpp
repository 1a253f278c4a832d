/*
 * Stores each message also in UTF-8, so that what() can return a pointer without converting.
 */
#include "platform/runtime/exceptions.h"

Exception::Exception(QString message, int helpContext) : helpContext_(helpContext) { SetMessage(std::move(message)); }

void Exception::SetMessage(QString message) {
    message_ = std::move(message);
    utf8_ = message_.toUtf8();
}

void Abort() { throw EAbort(); }
