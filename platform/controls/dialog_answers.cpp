#include "platform/controls/dialog_answers.h"

namespace {
DialogAnswers* current = nullptr;
}

DialogAnswers* DialogAnswers::Current() { return current; }
DialogAnswers::DialogAnswers() : before_(current) { current = this; }
DialogAnswers::~DialogAnswers() { current = before_; }
