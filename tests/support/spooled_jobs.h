#pragma once

#include "platform/printing/printer.h"
#include "platform/printing/spooler.h"

// Replaces the machine's printers as long as it exists, and keeps the jobs that are printed.
class SpooledJobs : public Spooler {
public:
    explicit SpooledJobs(QStringList printers = {u"Lazer"_s, u"Nokta vuruşlu"_s}) : Printers(std::move(printers)) {}
    ~SpooledJobs() override { Printer() = {}; }

    QStringList Queues() override { return Printers; }
    void Submit(const PrintJob& job) override {
        if (!Printers.contains(job.queue)) throw ENoSuchPrinter(job.queue);
        Jobs.push_back(job);
    }

    QStringList Printers;
    std::vector<PrintJob> Jobs;
};
