/*
 * Handles each message as a normal form does, and then records those meant for a host and sets
 * prepared results.
 */
#include "tests/support/recording_host.h"

#include <algorithm>

#include "framework/forms/host_messages.h"
#include "tests/support/user.h"

RecordingHost::RecordingHost() {
    AfterConstruction();
    Show();
    Settle();
}

std::vector<int> RecordingHost::TakeNumbers() {
    std::vector<int> numbers;
    // The exchange empties Messages, so a second call returns only newer ones.
    for (const Heard& heard : std::exchange(Messages, {})) numbers.push_back(heard.message);
    return numbers;
}

int RecordingHost::Count(int message) const {
    return int(
        std::count_if(Messages.begin(), Messages.end(), [&](const Heard& heard) { return heard.message == message; }));
}

void RecordingHost::WndProc(TMessage& message) {
    TForm::WndProc(message);
    if (message.Msg < 1024) return;  // messages that every window receives
    if (message.Msg == HostMessage::WindowMeasure) {
        // WParam is the index and must be from 0 to 3.
        message.Result = Measures[size_t(message.WParam)];
        return;
    }
    // A message for the desktop isn't recorded, but can still get a prepared answer.
    if (message.Msg != HostMessage::DesktopForm) Messages.push_back({message.Msg, message.WParam, message.LParam});
    if (const auto answer = Answers.find(message.Msg); answer != Answers.end()) message.Result = answer->second;
}
