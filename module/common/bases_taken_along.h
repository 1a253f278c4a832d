#pragma once

#include <QMap>

#include "framework/foundation/sql_text.h"
#include "module/common/batch_run.h"

// The tax bases of leavers who went on in another company of the group. Nobody corrects them there by himself, so the
// clerk is told whose has changed since this was made.
class BasesTakenAlong {
public:
    explicit BasesTakenAlong(const Raw& ofCards);  // of leavers, S
    void NoteChanges(BatchRun& run) const;

private:
    QMap<QString, double> Read() const;

    const Raw ofCards_;
    const QMap<QString, double> before_;  // by who they are
};
