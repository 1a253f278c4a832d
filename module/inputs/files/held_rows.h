#pragma once

#include <QHash>
#include <memory>

#include "platform/data/client_dataset.h"

// The rows of a SELECT in memory, since a file names them in any order. Keys are compared as the database would do it.
class HeldRows {
public:
    HeldRows(const QString& select, const QStringList& keyColumns);

    // Returns null if there is no such row. All results are the same dataset, which moves to the row that was found
    // last.
    const TDataSet* Find(const QStringList& key) const;

private:
    std::unique_ptr<TClientDataSet> rows_;
    QHash<QString, int> places_;
};
