#pragma once

#include <QMap>

#include <functional>
#include <optional>

#include "framework/foundation/sql_text.h"
#include "module/common/batch_run.h"

// The tax bases of leavers who went on in another company of the group. Nobody corrects them there by himself, so the
// clerk is told whose has changed since this was made.
class BasesTakenAlong {
public:
    explicit BasesTakenAlong(const Raw& ofCards);  // of leavers, S
    void NoteChanges(BatchRun& run) const;
    // The same since the transfer, when the leavers' last month, in that year, has just been closed for the first time.
    void NoteChangesSinceTransfer(BatchRun& run, int year) const;

private:
    using Bases = QMap<QString, double>;  // by who they are
    Bases Read() const;
    Bases Read(const std::function<std::optional<double>(const TXQuery& /*mover*/)>& baseOf) const;
    void NoteDifferences(BatchRun& run, const Bases& taken) const;

    const Raw ofCards_;
    const Bases before_;
};
