#pragma once

#include <QProcess>

#include "module/office/tests/office.h"

// Another clerk of the office, in a process of his own. He does all of his step but the last doing, and waits.
class Colleague {
public:
    Colleague(const Office& office, const Step& step);
    ~Colleague();

    void Go();
    // False when he has met something that the step doesn't foresee; Said() tells it.
    bool Finish();
    void Kill();
    std::string Said() const { return said_.toStdString(); }

private:
    bool Await(const char* word);

    QProcess process_;
    QByteArray said_;
};
