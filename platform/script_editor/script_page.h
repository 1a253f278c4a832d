#pragma once

#include <QCompleter>
#include <QPlainTextEdit>
#include <QStringListModel>

#include "platform/script_editor/script_completion.h"
#include "platform/script_editor/script_highlighter.h"

// The text field of the script editor, with line numbers and completion of names.
class ScriptPage : public QPlainTextEdit {
public:
    ScriptPage();

    ScriptCompletion Completion;
    void Complete();
    // Inserts lines with the indentation of the current line. The sign | in `lines` marks where the caret goes.
    void InsertBlock(QString lines);

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    class LineNumbers;

    void PaintLineNumbers(const QRect& part);
    int LineNumbersWidth() const;
    void PlaceLineNumbers();
    void HandleEditKey(QKeyEvent& event);
    void Indent(bool more);
    QString LineBeforeCaret() const;
    QString Indentation() const;
    bool IsNameComplete() const;
    void UpdateNameList(const QKeyEvent& event, bool wasChoosing);
    void InsertName(const QString& name);

    ScriptHighlighter highlighter_{document()};
    QStringListModel names_;
    QCompleter completer_;
    QWidget* lineNumbers_;
};
