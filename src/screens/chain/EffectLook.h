#pragma once

#include <QVariant>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "effects/Figure.h"
#include "effects/frame/ParamRow.h"

class CFx;
class IFxDescriptor;

// The chain on the screen: ChainStrip has the tiles, EffectPanel the controls of the chosen effect,
// for which arrangePanel (layout/) finds places in any window, and FxPicker what can take its
// place. All follow the engine, so it doesn't matter who changes the chain.

/// How an effect appears in the chain, in the picker and above its panel.
struct EffectLook {
    QString key;       // what its face is computed from
    QString name;      // "Late Sun"
    QString kind;      // "Overdrive"
    QString category;  // "STOMP"
    Figure figure = Figure::Other;
    QString picture;       // a file that fills its face, where the player gave it one
    int controls = -1;     // on its panel; below 0: controlsOf finds out
    int storeSortKey = 0;  // the picker shows lower ones first
};

/// An entry of a tile's menu.
struct TileAction {
    Q_GADGET
    Q_PROPERTY(QString text MEMBER text)
    /// Something is lost by it.
    Q_PROPERTY(bool destroys MEMBER destroys)

public:
    Q_INVOKABLE void act() const { run(); }

    QString text;
    std::function<void()> run;
    bool destroys = false;
};

/// What must be known about effects that are not in the registry.
struct EffectType {
    std::function<EffectLook(IFxDescriptor&)> look;
    QString editor;  // the QML file of their panel
    /// More entries of their tile's menu.
    std::function<std::vector<TileAction>(IFxDescriptor&)> actions;
    /// How the panel sets a parameter; empty: as everyone does.
    std::function<void(CFx&, int parameter, float value)> turn;
    /// Their parameters as they stand on the panel; empty: by their numbers.
    std::function<std::vector<int>(CFx&)> order;
};

/// Types are those that presets store, such as "OlvexAmp".
void addEffectType(const std::wstring& typeName, EffectType type);

EffectLook lookOf(IFxDescriptor& descriptor);
/// Of an effect in the chain, whose figure may follow its settings.
EffectLook lookOf(CFx& fx);
/// A cabinet shows the cones of the one that is chosen; all others keep the figure of their look.
Figure figureOf(CFx& fx, const EffectLook& look);
/// How many controls its panel shows.
int controlsOf(std::span<const ParamRow> rows);
/// The first time, a registered effect is made for it; 0 for others.
int controlsOf(IFxDescriptor& descriptor);
/// "EffectEditor.qml", which draws any table of parameters, unless the type has another.
QString editorOf(IFxDescriptor& descriptor);
/// A TileAction each, for QML.
QVariantList actionsOf(IFxDescriptor& descriptor);
void turn(CFx& fx, int parameter, float value);
/// All parameters of an effect that has `count` rows, as they stand on its panel.
std::vector<int> panelOrderOf(CFx& fx, std::size_t count);
