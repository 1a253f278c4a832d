/*
 * One global pointer holds the current answerer; each object saves the previous value and restores
 * it, so lifetimes must nest.
 */
#include "platform/controls/dialog_answers.h"

#include <utility>

namespace {
DialogAnswers* current = nullptr;
}

DialogAnswers* DialogAnswers::Current() { return current; }
DialogAnswers::Pause::Pause() : before_(std::exchange(current, nullptr)) {}
DialogAnswers::Pause::~Pause() { current = before_; }
DialogAnswers::DialogAnswers() : before_(current) { current = this; }
DialogAnswers::~DialogAnswers() { current = before_; }
