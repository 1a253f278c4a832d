#pragma once

#include <memory>

#include "platform/controls/status_bar.h"

class TBasisZelForm;
class TXQuery;

// The status line of every program's window. It shows the company, the period, whether the record is saved, and keys
// that are shown nowhere else.
class TFormStatusLine : public TStatusBar {
    Q_OBJECT

public:
    enum Part { Company, Period, Record, Keys };

    explicit TFormStatusLine(TBasisZelForm& form);
    ~TFormStatusLine() override;
    static TFormStatusLine* Of(const TBasisZelForm& form);  // null for a dialog

    QString Text(Part part) { return Panels()->Item(part)->Text(); }
    void ShowState();
    // Shows a note that needs no message box, or the progress of a run, in place of the keys. It stays until the next
    // note, an empty note, or a change of the records.
    static void ShowNote(const TBasisZelForm& form, const QString& note);

    // Shows the name of the company's current period in all windows.
    static void SetPeriod(const QString& text);

private:
    class Listener;

    const TXQuery* NavigatedQuery() const;  // null while another window has the navigator
    bool IsNewRecord() const;
    QString RecordState() const;
    QString MovingKeyHint() const;
    QString KeyHints() const;
    void SetText(Part part, const QString& text);

    TBasisZelForm& form_;
    QString note_;
    std::vector<std::unique_ptr<Listener>> listeners_;  // one for each data source of the form
};
