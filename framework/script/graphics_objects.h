#pragma once

#include "framework/script/zel_root_object.h"
#include "platform/controls/canvas.h"

constexpr QStringView GraphicsTypeLibrary = u"ZelGraphLibrary50.tlb";
constexpr QStringView GraphicsLibraryId = u"{301E1EC3-682B-427B-A230-9613E6C74378}";

// Objects with which a script draws. Canvases, brushes and pens belong to a control or picture; rectangles and points
// are values of the script.

class TZelRect : public TBasisAutoIntfObject {
public:
    explicit TZelRect(const QRect& rect = QRect(0, 0, 0, 0));
    ~TZelRect() override;

    // The right and bottom sides are not part of the rectangle.
    struct Sides;
    QRect Rect() const;

protected:
    const AutomationMembers& Members() const override;

private:
    std::unique_ptr<Sides> FRect;
};

class TZelPoint : public TBasisAutoIntfObject {
public:
    explicit TZelPoint(QPoint point = {});
    ~TZelPoint() override;

protected:
    const AutomationMembers& Members() const override;

private:
    struct Place;
    std::unique_ptr<Place> FPoint;
};

class TZelBrush : public ZelRootObject {
public:
    explicit TZelBrush(TBrush* brush);

protected:
    const AutomationMembers& Members() const override;
};

class TZelPen : public ZelRootObject {
public:
    explicit TZelPen(TPen* pen);

protected:
    const AutomationMembers& Members() const override;
};

class TZelCanvas : public ZelRootObject {
public:
    explicit TZelCanvas(TCanvas* canvas);

    TCanvas& Canvas() const { return Root<TCanvas>(); }

protected:
    const AutomationMembers& Members() const override;

private:
    std::shared_ptr<TZelBrush> FBrush;
    std::shared_ptr<TZelPen> FPen;
};

// The library for gradients, lighter and darker shades, and names of colours.
class TZelGraphUtil : public TBasisAutoIntfObject {
public:
    TZelGraphUtil();

protected:
    const AutomationMembers& Members() const override;
};

class ZelPTCanvas : public ZelPRootObject {
    Q_OBJECT

public:
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class ZelPTBrush : public ZelPRootObject {
    Q_OBJECT

public:
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class ZelPTPen : public ZelPRootObject {
    Q_OBJECT

public:
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};
