#pragma once

#include "platform/controls/win_control.h"
#include "platform/runtime/automation.h"
#include "platform/script_editor/script_find_dialog.h"

class QTextCursor;
class ScriptPage;

// Edits the text of a script: numbers and colours it, completes names, finds and replaces.
class TZSCEX : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(QString SourceCode READ SourceCode WRITE SetSourceCode)

public:
    explicit TZSCEX(TComponent* owner = nullptr);

    QString SourceCode() const;  // lines end with CR LF
    void SetSourceCode(const QString& text);

    // The texts of the menu, the dialogs and the messages: one a line, known by their places.
    void SetLangResource(const QString& lines);
    const QStringList& LangResource() const { return texts_; }
    // Makes the menu with those texts, once. Until then there is none.
    void ActivateResource();

    // Completes the members of the object behind this name.
    void AddDispatch(const QString& name, std::shared_ptr<AutomationObject> object);

    void Find(bool replaces);
    void RepeatFindRep(bool Backwards);

protected:
    bool HandleWidgetEvent(QEvent& event) override;
    // Whether a member does nothing but hand out an object. Only those are asked, to complete that object's members.
    virtual bool OnlyReturnsObject(const QString&) const { return false; }

private:
    enum TextIndex : int;

    ScriptPage& Page() const;
    QString Label(TextIndex index) const { return texts_.value(index); }
    void AddCommand(const QString& text, const QString& keys, const std::function<void()>& command);
    void AddTemplates();
    void GoToLine();

    QTextCursor FindFrom(const QTextCursor& start, bool backwards) const;
    bool IsMatch(const QTextCursor& selection) const;
    void ReplaceAll();
    void ShowMessage(TextIndex text, const QString& more = {}) const;

    QStringList texts_;
    TScriptFindDialog search_;  // remembers what was looked for last
};
