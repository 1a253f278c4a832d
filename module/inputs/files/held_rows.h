#pragma once

#include <QHash>
#include <memory>

#include "platform/data/client_dataset.h"

// The rows of a select in memory, found by their key as the database would find them: a file names them in any order.
class HeldRows {
public:
    HeldRows(const QString& select, const QStringList& keyColumns);

    // Null when there is none. All answers are one dataset, which stands on the row that was asked for last.
    const TDataSet* Find(const QStringList& key) const;

private:
    std::unique_ptr<TClientDataSet> rows_;
    QHash<QString, int> places_;
};
