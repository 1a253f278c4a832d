/*
 * Wraps a QFont and records which properties were set here rather than inherited. Setters and
 * Assign go through Alter, which updates this record and then calls the callback. InheritFrom
 * fills in the rest and calls nobody.
 */
#include "platform/controls/font.h"

#include <QFont>
#include <QFontInfo>

TFont::TFont() : font_(std::make_unique<QFont>()) {}

TFont::TFont(const QFont& font, TColor color, std::function<void(const TFont&)> changed)
    : font_(std::make_unique<QFont>(font)), color_(color), changed_(std::move(changed)) {}

TFont::~TFont() = default;

template <class Change>
void TFont::Alter(Change change) {
    // Starts from the own properties alone, so that a mask brought along by the constructor's font
    // doesn't count as set here.
    font_->setResolveMask(ownProperties_);
    change(*font_);
    ownProperties_ = font_->resolveMask();
    if (changed_) changed_(*this);
}

QString TFont::Name() const { return font_->family(); }
void TFont::SetName(const QString& name) {
    Alter([&](QFont& font) { font.setFamily(name); });
}

// Qt's pointSize is -1 for a font set in pixels, so QFontInfo converts: 16 pixels are 12 points at
// 96 dpi.
int TFont::Size() const { return font_->pointSize() > 0 ? font_->pointSize() : qRound(QFontInfo(*font_).pointSizeF()); }
void TFont::SetSize(int points) {
    // A negative size is a height: -16 gives 16 pixels.
    if (points < 0) return SetHeight(points);
    Alter([&](QFont& font) { font.setPointSize(qMax(points, 1)); });
}

int TFont::Height() const { return -QFontInfo(*font_).pixelSize(); }
void TFont::SetHeight(int height) {
    Alter([&](QFont& font) { font.setPixelSize(qMax(qAbs(height), 1)); });
}

void TFont::SetColor(TColor color) {
    // Leaves the QFont and its mask alone, so InheritsEverything can stay true; Alter only reports
    // the change.
    Alter([&](QFont&) { color_ = color; });
}

bool TFont::Bold() const { return font_->bold(); }
void TFont::SetBold(bool on) {
    Alter([&](QFont& font) { font.setBold(on); });
}

bool TFont::Italic() const { return font_->italic(); }
void TFont::SetItalic(bool on) {
    Alter([&](QFont& font) { font.setItalic(on); });
}

bool TFont::Underline() const { return font_->underline(); }
void TFont::SetUnderline(bool on) {
    Alter([&](QFont& font) { font.setUnderline(on); });
}

bool TFont::StrikeOut() const { return font_->strikeOut(); }
void TFont::SetStrikeOut(bool on) {
    Alter([&](QFont& font) { font.setStrikeOut(on); });
}

void TFont::Assign(TPersistent* source) {
    const auto* other = dynamic_cast<TFont*>(source);
    if (!other) return TPersistent::Assign(source);
    // Copied before Alter, so that the callback sees them.
    Charset = other->Charset;
    color_ = other->color_;
    Alter([&](QFont& font) {
        font = *other->font_;
        font.setResolveMask(QFont::AllPropertiesResolved);  // also keeps what the other font has inherited
    });
}

void TFont::InheritFrom(const QFont& font) {
    // With only bold set here, resolve keeps the weight and takes family and size from the parent.
    font_->setResolveMask(ownProperties_);
    *font_ = font_->resolve(font);
}

#include "moc_font.cpp"
