#pragma once

#include "module/common/batch_run.h"

class TBasisZelForm;

enum class BatchEnd { NotRun, Done, Failed };

// What the button of a batch program does. Without the right the window closes. Otherwise the steps check what was
// entered, ask their questions and store through the run; the window's status bar shows how far they are, and a message
// says that it is done, or why not. Steps that return or abort before they have stored anything end without a word.
//
//   RunBatch(*this, {.logKind = u"PUANTAJ"_s}, [&](BatchRun& run) {
//       if (Oran->AsFloat() <= 0) Refuse(*Oran, u"Oran Değeri doğru değildir"_s);
//       run.Together([&] { PayAdvances(run, selection, Oran->AsFloat()); });
//   });
BatchEnd RunBatch(TBasisZelForm& form, BatchJob job, const std::function<void(BatchRun&)>& steps);
// The same for a program without a window.
BatchEnd RunBatch(const BatchJob& job, const BatchRun::Progress& show, const std::function<void(BatchRun&)>& steps);

// For the end of a closing message: each on a line of its own, as many as fit the screen.
QString ListedNotes(const QStringList& notes);

// In the form's last line and in the module's. It is seen at once, also while the work goes on.
void ShowStatus(const TBasisZelForm& form, const QString& text);
