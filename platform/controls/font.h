#pragma once

#include <functional>
#include <memory>

#include "platform/controls/color.h"
#include "platform/runtime/object.h"

class QFont;

// The font of a control or a canvas. A control's font inherits from its parent everything that was not set.
class TFont : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(QString Name READ Name WRITE SetName)
    Q_PROPERTY(int Size READ Size WRITE SetSize)
    Q_PROPERTY(int Height READ Height WRITE SetHeight)
    Q_PROPERTY(TColor Color READ Color WRITE SetColor)
    Q_PROPERTY(bool Bold READ Bold WRITE SetBold)
    Q_PROPERTY(bool Italic READ Italic WRITE SetItalic)
    Q_PROPERTY(bool Underline READ Underline WRITE SetUnderline)
    Q_PROPERTY(bool StrikeOut READ StrikeOut WRITE SetStrikeOut)
    Q_PROPERTY(int Charset MEMBER Charset)

public:
    TFont();
    explicit TFont(const QFont& font, TColor color, std::function<void(const TFont&)> changed);
    ~TFont() override;

    QString Name() const;
    void SetName(const QString& name);
    int Size() const;  // in points
    void SetSize(int points);
    int Height() const;  // in pixels; negative, since it doesn't include the space above the letters
    void SetHeight(int height);
    TColor Color() const { return color_; }
    void SetColor(TColor color);
    bool Bold() const;
    void SetBold(bool on);
    bool Italic() const;
    void SetItalic(bool on);
    bool Underline() const;
    void SetUnderline(bool on);
    bool StrikeOut() const;
    void SetStrikeOut(bool on);
    int Charset = 1;  // has no effect; stored only for code that reads it back

    void Assign(TPersistent* source) override;

    const QFont& Drawn() const { return *font_; }
    // Copies from `font` everything that was not set here.
    void InheritFrom(const QFont& font);
    bool InheritsEverything() const { return ownProperties_ == 0; }

private:
    template <class Change>
    void Alter(Change change);

    std::unique_ptr<QFont> font_;
    unsigned ownProperties_ = 0;  // the properties that were set, as Qt's resolve mask
    TColor color_ = clWindowText;
    std::function<void(const TFont&)> changed_;
};
