/*
 * Declares an edit of several lines that offers its text both as one string and as a list of
 * lines. Text, SelStart and SelLength count a line end as two characters, while the limit in
 * maxLength_ counts it as one.
 */
#pragma once

#include "platform/controls/edit.h"
#include "platform/runtime/string_list.h"

// Only declared here, so the destructor of TCustomMemo must be defined in memo.cpp, where
// unique_ptr can see the whole type.
class ControlStrings;

class TCustomMemo : public TCustomEdit {
    Q_OBJECT

public:
    ~TCustomMemo() override;

    // The memo owns the list and keeps the same one for its whole life; callers must not delete
    // it.
    TStrings* Lines() const;
    void SetLines(TStrings* lines) { Lines()->Assign(lines); }
    bool WordWrap() const;
    void SetWordWrap(bool wrap);
    bool WantReturns = true;  // Enter starts a line here instead of pressing the default button
    bool WantTabs = false;

    // The lines of the text end with CR LF.
    QString Text() const override;
    void SetText(const QString& text) override;
    int SelStart() const override;
    void SetSelStart(int start) override;
    int SelLength() const override;
    void SetSelLength(int length) override;
    QString SelText() const override;
    void SetSelText(const QString& text) override;
    int MaxLength() const override { return maxLength_; }
    // Takes effect at the next change of the text, which then loses what is beyond the limit; 0
    // sets no limit.
    void SetMaxLength(int length) override { maxLength_ = length; }
    bool ReadOnly() const override;
    void SetReadOnly(bool readOnly) override;
    bool Modified() const override;
    void SetModified(bool modified) override;
    TAlignment Alignment() const override { return taLeftJustify; }
    // Ignored, as a memo is always aligned to the left.
    void SetAlignment(TAlignment) override {}
    QString TextHint() const override;
    void SetTextHint(const QString& hint) override;
    void SelectAll() override;
    void Undo() override;
    void ClearUndo() override;
    void CopyToClipboard() override;
    void CutToClipboard() override;
    void PasteFromClipboard() override;

protected:
    explicit TCustomMemo(TComponent* owner);
    bool WantsKey(quint16 key) const override;
    QSize PreferredSize() const override;
    QWidget* CreateStandardMenu() override;

private:
    // Each of these two handles a change on one side by copying it to the other.
    void PageChanged();
    void LinesChanged();

    std::unique_ptr<ControlStrings> lines_;
    int maxLength_ = 0;
    bool copying_ = false;  // while text is copied between the widget and `lines_`
};

// Makes the members of the base class reachable by name through Qt's property system.
class TMemo : public TCustomMemo {
    Q_OBJECT
    Q_PROPERTY(QString Text READ Text WRITE SetText)
    Q_PROPERTY(TStrings* Lines READ Lines WRITE SetLines)
    Q_PROPERTY(int MaxLength READ MaxLength WRITE SetMaxLength)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)
    Q_PROPERTY(bool WordWrap READ WordWrap WRITE SetWordWrap)
    Q_PROPERTY(bool WantReturns MEMBER WantReturns)
    Q_PROPERTY(bool WantTabs MEMBER WantTabs)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    explicit TMemo(TComponent* owner = nullptr) : TCustomMemo(owner) {}
};
