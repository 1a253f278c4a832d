#pragma once

#include "module/common/batch_run.h"

class TBasisZelForm;

enum class BatchEnd { NotRun, Done, Failed };

// Runs the work of a batch program's button. Without the needed right the window closes. Otherwise `steps` checks what
// was entered, asks its questions and stores through the run. The status line shows the progress, and a message says
// that the run is done or why it failed. When `steps` returns or aborts before it has stored anything, there is no
// message.
//
//   RunBatch(*this, {.logKind = u"PUANTAJ"_s}, [&](BatchRun& run) {
//       if (Oran->AsFloat() <= 0) Refuse(*Oran, u"Oran Değeri doğru değildir"_s);
//       run.Together([&] { PayAdvances(run, selection, Oran->AsFloat()); });
//   });
BatchEnd RunBatch(TBasisZelForm& form, BatchJob job, const std::function<void(BatchRun&)>& steps);
// Does the same for a program without a window.
BatchEnd RunBatch(const BatchJob& job, const BatchRun::Progress& show, const std::function<void(BatchRun&)>& steps);

// Returns the notes for the end of a closing message, one on each line, and only as many as fit the screen.
QString ListedNotes(const QStringList& notes);

// Shows the text at once, also during a run, in the status lines of the form and of the module.
void ShowStatus(const TBasisZelForm& form, const QString& text);
