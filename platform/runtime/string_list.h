#pragma once

#include <vector>

#include "platform/runtime/object.h"

// Lines of text. Each line may refer to an object, which the list doesn't own.
class TStrings : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    int Count() const { return int(lines_.size()); }
    const QString& operator[](int index) const;  // raises EListError
    void Set(int index, const QString& line);
    TObject* ObjectAt(int index) const;
    void SetObjectAt(int index, TObject* object);
    // A number that moves with its line, for example the tick in a check list. Only the control uses it, not the list.
    int StateAt(int index) const;
    void SetStateAt(int index, int state);

    int Add(const QString& line, TObject* object = nullptr);
    void Append(const QStringList& lines);
    void Insert(int index, const QString& line, TObject* object = nullptr);
    void Delete(int index);
    void Clear();
    int IndexOf(QStringView line) const;  // ignores ASCII case; -1 when not found

    // For lines of the form "name=value". Setting an empty value removes the line.
    QString Value(QStringView name) const;
    void SetValue(const QString& name, const QString& value);
    int IndexOfName(QStringView name) const;
    QString NameAt(int index) const;

    // Text() ends each line with CR LF. SetText accepts any kind of line end.
    QString Text() const;
    void SetText(const QString& text);

    // The lines as one text with `Delimiter` between them, in double quotes where necessary. Unless `StrictDelimiter`
    // is set, blanks also separate lines. CommaText ignores both settings and uses the comma.
    QChar Delimiter = u',';
    bool StrictDelimiter = false;
    QString DelimitedText() const;
    void SetDelimitedText(const QString& text);
    QString CommaText() const;

    // A sorted list keeps Turkish order. It ignores an added line that it already has, and its lines can't be set or
    // inserted.
    bool Sorted() const { return sorted_; }
    void SetSorted(bool sorted);
    void Sort();

    void Assign(TPersistent* source) override;
    QStringList ToList() const;

    void BeginUpdate() { ++openUpdates_; }
    void EndUpdate();

    TNotifyEvent OnChange;

protected:
    // Called after each change, but only once for all changes between BeginUpdate and EndUpdate.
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
