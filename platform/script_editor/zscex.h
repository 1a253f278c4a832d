#pragma once

#include "platform/controls/win_control.h"
#include "platform/runtime/automation.h"
#include "platform/script_editor/script_find_dialog.h"

class QTextCursor;
class ScriptPage;

// An editor for scripts, with line numbers, colours, completion of names, search and replacement.
class TZSCEX : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(QString SourceCode READ SourceCode WRITE SetSourceCode)

public:
    explicit TZSCEX(TComponent* owner = nullptr);

    QString SourceCode() const;  // lines end with CR LF
    void SetSourceCode(const QString& text);

    // Sets the texts of the menu, the dialogs and the messages. Each line is one text, found by its position
    // (TextIndex).
    void SetLangResource(const QString& lines);
    const QStringList& LangResource() const { return texts_; }
    // Creates the context menu with the texts of SetLangResource. Until then the editor has no menu. Later calls do
    // nothing.
    void ActivateResource();

    // Adds an object whose members are completed after its name and a dot.
    void AddDispatch(const QString& name, std::shared_ptr<AutomationObject> object);

    void Find(bool replaces);
    void RepeatFindRep(bool Backwards);

protected:
    bool HandleWidgetEvent(QEvent& event) override;
    // Whether a member only returns an object, without any other effect. Only such members are called, to complete the
    // members of that object.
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
