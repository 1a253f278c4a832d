#pragma once

#include <QIODevice>

#include "framework/data/xzel_set.h"

// Reads and writes the value of a blob field. The value stays in the query's record, so what is written counts as
// edited and goes with the next post. A write ends the value: what stood behind it is gone.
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
