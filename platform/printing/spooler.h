#pragma once

#include <QStringList>

#include "platform/runtime/exceptions.h"

// Raised when the printer of a job doesn't exist, for example because it has been removed.
EXCEPTION_CLASS(ENoSuchPrinter, EOSError);

struct PrintJob {
    QString queue;
    QString title;
    QByteArray content;  // a PDF, or raw bytes for the printer
    bool isRaw = false;  // `content` goes to the printer unchanged
    int copies = 1;
    bool collates = true;
};

// The machine's printing service. Tests replace it: while an object of their derived class exists, Current returns that
// object.
class Spooler {
public:
    static Spooler& Current();

    virtual ~Spooler();
    Spooler(const Spooler&) = delete;
    Spooler& operator=(const Spooler&) = delete;

    virtual QStringList Queues() = 0;  // names of the printers, the default one first
    // Sends the whole job, or nothing if that fails. Raises EOSError.
    virtual void Submit(const PrintJob& job) = 0;

protected:
    Spooler();

private:
    Spooler* previous_;
};
