#pragma once

#include <map>

#include "platform/controls/form.h"

// A host's main window that records the messages it receives. The session needs its handle.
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
    std::map<int, qint64> Answers;  // by message; without an entry it is 0
    // Indexed by HostMeasure. Messages that ask for these, or for the host's desktop, aren't recorded, since every form
    // sends them.
    std::array<int, 4> Measures{};

    // Returns the numbers of the recorded messages in their order, and removes the records.
    std::vector<int> TakeNumbers();
    int Count(int message) const;

    void WndProc(TMessage& message) override;
};
