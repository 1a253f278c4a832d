#pragma once

#include <QCompleter>
#include <QPlainTextEdit>
#include <QStringListModel>

#include "platform/script_editor/script_completion.h"
#include "platform/script_editor/script_highlighter.h"

// The sheet on which a script is written: numbered lines, and names that complete themselves.
class ScriptPage : public QPlainTextEdit {
public:
    ScriptPage();

    ScriptCompletion Completion;
    void Complete();
    // Lines at the depth of the current one; the caret goes where the bar is.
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
