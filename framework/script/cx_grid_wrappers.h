/*
 * Declares the script wrappers for two grid classes and for their columns. Each ZelPT class
 * creates the wrapper that is nested in it. A wrapper supplies its members through the virtual
 * function Members(); the one for the base grid takes them from the static Table(), which derived
 * wrappers can include in their own tables.
 */
#pragma once

#include "framework/script/component_wrappers.h"

class TZelvarCxGridColumn;

// Gives the framework's component grids the same members as string grids. Members without a meaning here return -1, and
// writing them does nothing.

class ZelPTcxBaseGrid : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelTcxBaseGrid : public ZelPTWinControl::ZelTWinControl {
    public:
        // A derived wrapper passes its own interface id here, as ZelTcxZelvarGrid does. Without an
        // argument, the object carries the id of the base grid.
        explicit ZelTcxBaseGrid(TObject* root, QStringView interfaceId = GetZelIID())
            : ZelTWinControl(root, interfaceId) {}
        static QStringView GetZelIID() { return u"{7A530764-4B55-4971-B250-4C24D6ABBD5C}"; }
        static const AutomationMembers& Table();

    protected:
        const AutomationMembers& Members() const override { return Table(); }
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class ZelPTcxZelvarGrid : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelTcxZelvarGrid : public ZelPTcxBaseGrid::ZelTcxBaseGrid {
    public:
        explicit ZelTcxZelvarGrid(TObject* root) : ZelTcxBaseGrid(root, GetZelIID()) {}
        static QStringView GetZelIID() { return u"{307CEBC7-969D-44CD-AC64-78327D18E932}"; }

    protected:
        const AutomationMembers& Members() const override;
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class ZelCxGridColumn : public ZelRootObject {
public:
    explicit ZelCxGridColumn(TZelvarCxGridColumn* FStrColumn);

protected:
    const AutomationMembers& Members() const override;
};
