#pragma once

#include <QStringList>

#include "platform/runtime/exceptions.h"

// The printer that was chosen is no longer there, or none ever was.
EXCEPTION_CLASS(ENoSuchPrinter, EOSError);

struct PrintJob {
    QString queue;
    QString title;
    QByteArray content;  // a PDF, unless it is raw
    bool isRaw = false;  // bytes for the printer itself
    int copies = 1;
    bool collates = true;
};

// The machine's printing service. While an object of a derived class exists, that one stands in for it.
class Spooler {
public:
    static Spooler& Current();

    virtual ~Spooler();
    Spooler(const Spooler&) = delete;
    Spooler& operator=(const Spooler&) = delete;

    virtual QStringList Queues() = 0;  // the default one first
    // The job goes whole or not at all. Raises EOSError.
    virtual void Submit(const PrintJob& job) = 0;

protected:
    Spooler();

private:
    Spooler* previous_;
};
