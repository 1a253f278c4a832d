#pragma once

#include <map>

#include "platform/controls/form.h"

// The main window of a host that writes down what it is sent. Give the session its handle.
class RecordingHost : public TForm {
public:
    RecordingHost();

    struct Heard {
        int message;
        qint64 wParam;
        qint64 lParam;
        bool operator==(const Heard&) const = default;
    };
    std::vector<Heard> Messages;
    std::map<int, qint64> Answers;  // by message; 0 for the others
    // By HostMeasure. Questions for these and for its desktop are not written down: every form asks them.
    std::array<int, 4> Measures{};

    // The numbers alone, in order; nothing is left of them.
    std::vector<int> TakeNumbers();
    int Count(int message) const;

    void WndProc(TMessage& message) override;
};
