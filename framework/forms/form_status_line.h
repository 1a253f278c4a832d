#pragma once

#include <memory>

#include "platform/controls/status_bar.h"

class TBasisZelForm;
class TXQuery;

// The last line of every program's window: for which company and period it works, whether its record is stored, and
// the keys that nothing else shows.
class TFormStatusLine : public TStatusBar {
    Q_OBJECT

public:
    enum Part { Company, Period, Record, Keys };

    explicit TFormStatusLine(TBasisZelForm& form);
    ~TFormStatusLine() override;
    static TFormStatusLine* Of(const TBasisZelForm& form);  // null for a dialog

    QString Text(Part part) { return Panels()->Item(part)->Text(); }
    void ShowState();
    // For what isn't worth a message box, and for how far a run is: stands in the place of the keys until the next one,
    // an empty one, or something happens to the records.
    static void ShowNote(const TBasisZelForm& form, const QString& note);

    // What the company's current period is called, in all windows.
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
