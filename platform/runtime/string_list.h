#pragma once

#include <vector>

#include "platform/runtime/object.h"

// Lines of text, each with an object that may hang on it (not owned).
class TStrings : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    int Count() const { return int(lines_.size()); }
    const QString& operator[](int index) const;  // raises EListError
    void Set(int index, const QString& line);
    TObject* ObjectAt(int index) const;
    void SetObjectAt(int index, TObject* object);
    // What a control keeps with a line wherever that goes: the ticks of a check list. Of no effect here.
    int StateAt(int index) const;
    void SetStateAt(int index, int state);

    int Add(const QString& line, TObject* object = nullptr);
    void Append(const QStringList& lines);
    void Insert(int index, const QString& line, TObject* object = nullptr);
    void Delete(int index);
    void Clear();
    int IndexOf(QStringView line) const;  // ASCII case does not count; -1 for none

    // "name=value" lines. Setting an empty value removes the line.
    QString Value(QStringView name) const;
    void SetValue(const QString& name, const QString& value);
    int IndexOfName(QStringView name) const;
    QString NameAt(int index) const;

    // CR LF after each line; any line end is read.
    QString Text() const;
    void SetText(const QString& text);

    // Parted by `Delimiter`, double quotes group. Unless strict, blanks part as well.
    // CommaText always uses the comma.
    QChar Delimiter = u',';
    bool StrictDelimiter = false;
    QString DelimitedText() const;
    void SetDelimitedText(const QString& text);
    QString CommaText() const;

    // A sorted list keeps Turkish order and ignores added lines that are there; its lines cannot be set or inserted.
    bool Sorted() const { return sorted_; }
    void SetSorted(bool sorted);
    void Sort();

    void Assign(TPersistent* source) override;
    QStringList ToList() const;

    void BeginUpdate() { ++openUpdates_; }
    void EndUpdate();

    TNotifyEvent OnChange;

protected:
    // Once after all changes of an update.
    virtual void DoChange() { OnChange(this); }

private:
    struct Line {
        QString text;
        TObject* object = nullptr;
        int state = 0;
    };
    void HandleChange();
    void RequireIndex(int index) const;
    void RequireUnsorted() const;

    std::vector<Line> lines_;
    bool sorted_ = false;
    int openUpdates_ = 0;
    bool hasChanged_ = false;
};

class TStringList : public TStrings {
    Q_OBJECT
};
