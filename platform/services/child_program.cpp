#include "platform/services/child_program.h"

#include <QProcess>
#include <memory>

bool StartWithInput(const QString& program, const QByteArray& input) {
    auto process = std::make_unique<QProcess>();
    process->setStandardOutputFile(QProcess::nullDevice());
    process->setStandardErrorFile(QProcess::nullDevice());
    process->start(program, {});
    if (!process->waitForStarted()) return false;
    process->write(input);
    while (process->bytesToWrite() > 0)
        if (!process->waitForBytesWritten()) return false;
    process->closeWriteChannel();
    // Deleting a QProcess kills its program, so this one is deleted only when the program has ended.
    QProcess* const running = process.release();
    QObject::connect(running, &QProcess::finished, running, &QObject::deleteLater);
    return true;
}
