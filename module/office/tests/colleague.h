#pragma once

#include <QProcess>

#include "module/office/tests/office.h"

// Another clerk of the office, in a process of his own. The constructor lets him do all actions of the step but the
// last, for which he waits until Go is called.
class Colleague {
public:
    Colleague(const Office& office, const Step& step);
    ~Colleague();

    void Go();
    // Waits until the step is done. False when something happened that the step doesn't expect; Said() then tells what.
    bool Finish();
    void Kill();
    std::string Said() const { return said_.toStdString(); }

private:
    bool Await(const char* word);

    QProcess process_;
    QByteArray said_;
};
