#pragma once

#include <xlsxwriter.h>

#include <QHash>
#include <QTemporaryFile>
#include <memory>

#include "platform/runtime/text.h"

// A spreadsheet file in the making. It appears whole or not at all, though the library that writes it takes no notice
// when its temporary files find no room. What fails raises EStreamError.
class XlsxDraft {
public:
    // Streamed rows take no memory, but are out of reach once the next one has begun.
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
