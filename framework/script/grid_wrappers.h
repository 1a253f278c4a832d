/*
 * Declares pairs of classes that open grids to scripts: the outer class creates the wrapper for a
 * component, and the nested class is that wrapper. The wrapper of a query grid derives from that
 * of the plain grid of its kind and replaces its interface id and member table. Columns are handed
 * out by the grids as separate objects with wrappers of their own.
 */
#pragma once

#include "framework/script/component_wrappers.h"

class TStrColumn;
class TStrColumn2;

// Grids for scripts. Both kinds of string grids have the same members, so that a script works with either. Members
// without a meaning for the second kind return -1, and writing them does nothing.

class ZelPTStrGrid : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelTStrGrid : public ZelPTWinControl::ZelTWinControl {
    public:
        // A derived wrapper must pass its own id, because GetZelIID is static and the default
        // argument here always means the id of this class.
        explicit ZelTStrGrid(TObject* root, QStringView interfaceId = GetZelIID())
            : ZelTWinControl(root, interfaceId) {}
        static QStringView GetZelIID() { return u"{3A8BD5C8-ECBC-4F1B-ABF5-4414B358BA90}"; }
        // Static and public so that the query grid can include these members in its own table
        // without having an object.
        static const AutomationMembers& Table();

    protected:
        const AutomationMembers& Members() const override { return Table(); }
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class ZelPTXGrid : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelTXGrid : public ZelPTStrGrid::ZelTStrGrid {
    public:
        explicit ZelTXGrid(TObject* root) : ZelTStrGrid(root, GetZelIID()) {}
        static QStringView GetZelIID() { return u"{88AA109D-D451-4E45-BC42-2F05492F9E6F}"; }

    protected:
        // Replaces only the virtual function. `ZelTXGrid::Table()` still names the inherited
        // table, which lacks the SQL members.
        const AutomationMembers& Members() const override;
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class ZelPTcxStrGrid : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelTcxStrGrid : public ZelPTWinControl::ZelTWinControl {
    public:
        explicit ZelTcxStrGrid(TObject* root, QStringView interfaceId = GetZelIID())
            : ZelTWinControl(root, interfaceId) {}
        static QStringView GetZelIID() { return u"{1D4A8945-812D-4E52-9BDA-887CDEB6EEF1}"; }
        static const AutomationMembers& Table();

    protected:
        const AutomationMembers& Members() const override { return Table(); }
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class ZelPTcxXGrid : public ZelPRootObject {
    Q_OBJECT

public:
    // Shares only ZelTWinControl with the wrappers of the first kind, so a member added to their
    // tables doesn't appear here.
    class ZelTcxXGrid : public ZelPTcxStrGrid::ZelTcxStrGrid {
    public:
        explicit ZelTcxXGrid(TObject* root) : ZelTcxStrGrid(root, GetZelIID()) {}
        static QStringView GetZelIID() { return u"{873AC546-FBB7-49DD-9030-5EF13101F706}"; }

    protected:
        const AutomationMembers& Members() const override;
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

// A column of a string grid. `FStrColumn` may be null; then using the object raises an error.
class ZelTStrColumn : public ZelRootObject {
public:
    explicit ZelTStrColumn(TStrColumn* FStrColumn);

protected:
    const AutomationMembers& Members() const override;
};

class ZelTStrColumn2 : public ZelRootObject {
public:
    explicit ZelTStrColumn2(TStrColumn2* FStrColumn);

protected:
    const AutomationMembers& Members() const override;
};
