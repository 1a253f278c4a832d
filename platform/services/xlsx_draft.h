#pragma once

#include <xlsxwriter.h>

#include <QHash>
#include <QTemporaryFile>
#include <memory>

#include "platform/runtime/text.h"

// A spreadsheet file that is being written. Save() stores it completely or not at all: it also notices when temporary
// files didn't fit on the disk, which the library doesn't report. Failures raise EStreamError.
class XlsxDraft {
public:
    // Streamed rows need no memory, but a row can't be changed once the next one has begun.
    enum Rows { Streamed, InMemory };

    XlsxDraft(const QString& fileName, Rows rows);

    lxw_workbook* Book() const { return book_.get(); }
    void Check(lxw_error error) const;
    void Save();

private:
    void Require(bool hasRoom) const { Check(hasRoom ? LXW_NO_ERROR : LXW_ERROR_CREATING_TMPFILE); }
    void CopyTo(const QString& path, const QHash<QByteArray, qsizetype>& rowBytes) const;

    QString fileName_;
    QTemporaryFile file_;
    std::unique_ptr<lxw_workbook, decltype(&lxw_workbook_free)> book_{nullptr, lxw_workbook_free};
};
