#pragma once

#include <QCompleter>
#include <QPlainTextEdit>
#include <QStringListModel>
#include <functional>

#include "platform/script_editor/script_highlighter.h"

// The sheet on which a script is written: numbered lines, and names that complete themselves.
class ScriptPage : public QPlainTextEdit {
public:
    ScriptPage();

    // What may follow an object's name and a dot, or stand alone when no object is given.
    std::function<QStringList(const QString& object)> Names;
    void Complete();

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    class Numbers;

    void PaintNumbers(const QRect& part);
    int NumbersWidth() const;
    void PlaceNumbers();
    void Indent(bool more);
    void Insert(const QString& name);

    ScriptHighlighter highlighter_{document()};
    QStringListModel names_;
    QCompleter completer_;
    QWidget* numbers_;
};
