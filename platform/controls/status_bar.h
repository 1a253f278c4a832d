/*
 * Describes a status bar, its panels and the collection that joins them. The bar contains the
 * collection and is its owner, so a change to a panel can travel up to the bar and repaint it.
 */
#pragma once

#include "platform/components/collection.h"
#include "platform/controls/win_control.h"

// A part of a status bar. The last panel gets the remaining width.
class TStatusPanel : public TCollectionItem {
    Q_OBJECT
    Q_PROPERTY(QString Text READ Text WRITE SetText)
    Q_PROPERTY(int Width READ Width WRITE SetWidth)

public:
    const QString& Text() const { return text_; }
    void SetText(const QString& text);
    int Width() const { return width_; }
    void SetWidth(int width);

private:
    QString text_;
    int width_ = 50;
};

class TStatusPanels : public TCollectionOf<TStatusPanel> {
    Q_OBJECT

public:
    explicit TStatusPanels(TPersistent* owner = nullptr) : TCollectionOf(owner) {}

protected:
    // The item is of no interest, because one panel's width moves all panels after it and the
    // whole bar is painted again.
    void Update(TCollectionItem* item) override;
};

// One text at the lower edge of a form, or panels side by side.
class TStatusBar : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(TStatusPanels* Panels READ Panels WRITE SetPanels)
    Q_PROPERTY(bool SimplePanel READ SimplePanel WRITE SetSimplePanel)
    Q_PROPERTY(QString SimpleText READ SimpleText WRITE SetSimpleText)

public:
    explicit TStatusBar(TComponent* owner = nullptr);

    TStatusPanels* Panels() { return &panels_; }
    // The collection object stays the same, so a pointer from Panels() remains valid.
    void SetPanels(TStatusPanels* panels) { panels_.Assign(panels); }
    bool SimplePanel() const { return simplePanel_; }
    void SetSimplePanel(bool simple);
    const QString& SimpleText() const { return simpleText_; }
    void SetSimpleText(const QString& text);

protected:
    QSize PreferredSize() const override;
    void Paint(TCanvas& canvas) override;

private:
    // Passing the bar as owner is what lets Update find it.
    TStatusPanels panels_{this};
    QString simpleText_;
    bool simplePanel_ = false;
};
