#pragma once

#include <QIODevice>

#include "framework/data/xzel_set.h"

// Reads and writes the value of a blob field. The value stays in the query's record, so that written bytes count as
// edited and are stored by the next Post. Writing removes everything behind the written bytes.
class TZelBlobStream : public QIODevice {
public:
    TZelBlobStream(TField* Field, TBlobStreamMode Mode);  // bmWrite empties the field

    qint64 size() const override { return Content().size(); }

protected:
    qint64 readData(char* data, qint64 most) override;
    qint64 writeData(const char* data, qint64 count) override;

private:
    QByteArray Content() const;

    TField* FField;
};
