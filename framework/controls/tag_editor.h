#pragma once

#include <QRect>

#include "platform/controls/win_control.h"
#include "platform/runtime/string_list.h"

class TEdit;

// An editor for short texts in boxes, which the user types, removes, reorders, cuts and pastes. The editor stores
// nothing: its owner reads Tags, best whenever OnChange is called.
class TTagEditor : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(TStrings* Tags READ Tags WRITE SetTags)
    Q_PROPERTY(TColor BgColor MEMBER BgColor)
    Q_PROPERTY(TColor BorderColor MEMBER BorderColor)
    Q_PROPERTY(TColor TagBgColor MEMBER TagBgColor)
    Q_PROPERTY(TColor TagBorderColor MEMBER TagBorderColor)
    Q_PROPERTY(TColor TextColor MEMBER TextColor)
    Q_PROPERTY(TColor EditorColor MEMBER EditorColor)
    Q_PROPERTY(int Spacing MEMBER Spacing)
    Q_PROPERTY(int TagHeight MEMBER TagHeight)
    Q_PROPERTY(bool MultiLine MEMBER MultiLine)
    Q_PROPERTY(bool AutoHeight MEMBER AutoHeight)
    Q_PROPERTY(bool SpaceAccepts MEMBER SpaceAccepts)
    Q_PROPERTY(bool CommaAccepts MEMBER CommaAccepts)
    Q_PROPERTY(bool SemicolonAccepts MEMBER SemicolonAccepts)
    Q_PROPERTY(bool TrimInput MEMBER TrimInput)
    Q_PROPERTY(bool NoLeadingSpaceInput MEMBER NoLeadingSpaceInput)
    Q_PROPERTY(bool AllowDuplicates MEMBER AllowDuplicates)
    Q_PROPERTY(bool CaseSensitive MEMBER CaseSensitive)
    Q_PROPERTY(bool AllowDragging MEMBER AllowDragging)
    Q_PROPERTY(bool ShowsMenu MEMBER ShowsMenu)
    Q_PROPERTY(TTagEvent OnTagClick MEMBER OnTagClick)
    Q_PROPERTY(TTagEvent OnTagAdded MEMBER OnTagAdded)
    Q_PROPERTY(TTagEvent OnTagRemoved MEMBER OnTagRemoved)
    Q_PROPERTY(TRemoveConfirmEvent OnRemoveConfirm MEMBER OnRemoveConfirm)
    Q_PROPERTY(TOnBeforeAccept OnBeforeAccept MEMBER OnBeforeAccept)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    using TTagEvent = Event<TObject*, int /*TagIndex*/, const QString& /*TagCaption*/>;
    using TRemoveConfirmEvent = Event<TObject*, int, const QString&, bool& /*CanRemove*/>;
    using TOnBeforeAccept = Event<TObject*, QString& /*AValue*/, int& /*AnObject*/>;

    explicit TTagEditor(TComponent* owner = nullptr);

    TStrings* Tags() { return &tags_; }
    void SetTags(TStrings* tags);
    void AddTag(const QString& text, int object);
    int TagObject(int index) const { return tags_.StateAt(index); }  // the number given to AddTag
    QRect TagRect(int index) const;

    // Call Invalidate() after changing the look of a control that is already shown.
    TColor BgColor = clWindow;
    TColor BorderColor = clBtnShadow;
    TColor TagBgColor = 0xF0CAA6;  // sky blue
    TColor TagBorderColor = clNavy;
    TColor TextColor = clWhite;
    TColor EditorColor = clWindow;
    int Spacing = 8;
    int TagHeight = 32;  // only with MultiLine; a single line fills the control's height
    bool MultiLine = false;
    bool AutoHeight = false;

    bool SpaceAccepts = true;  // typing a space ends the tag
    bool CommaAccepts = true;
    bool SemicolonAccepts = true;
    bool TrimInput = true;
    bool NoLeadingSpaceInput = true;
    bool AllowDuplicates = false;
    bool CaseSensitive = false;  // if true, "a" and "A" are two tags
    bool AllowDragging = true;
    bool ShowsMenu = true;

    TTagEvent OnTagClick;
    TTagEvent OnTagAdded;  // gets the new number of tags as its index
    TTagEvent OnTagRemoved;
    TRemoveConfirmEvent OnRemoveConfirm;  // called when the user clicks a close mark
    TOnBeforeAccept OnBeforeAccept;
    TNotifyEvent OnChange;

protected:
    QSize PreferredSize() const override;
    void Paint(TCanvas& canvas) override;
    void Enter() override;
    void Exit() override;
    void KeyDown(quint16& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;

private:
    struct Places {
        std::vector<QRect> tags;
        QPoint input;
        int rows = 1;
        bool hidesCloseMarks = false;  // no room for the close marks
    };
    struct Hit {
        enum { Nothing, Input, Body, CloseMark } part = Nothing;
        int tag = -1;
        bool operator==(const Hit&) const = default;
    };

    int WidthOf(const QString& text) const;
    Places Arrange() const;
    Hit HitTest(QPoint point) const;
    int DropIndex(QPoint point) const;
    void TagsChanged();
    void PlaceInput();
    void ShowEditor();
    void HideEditor();
    void HandleInputKey(QChar& key);
    void AcceptInput();
    void Remove(int index);
    void Move(int from, int before);
    void Paste();
    void ShowMenu(int index, QPoint point);

    TStringList tags_;
    TEdit* input_;
    TPopupMenu* menu_;
    Hit pressed_;
    int dropAt_ = -1;  // where a dragged tag would be inserted; -1 if none is dragged
};
