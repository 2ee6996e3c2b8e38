/*
 * Hands the colours of the palette to QML as properties that don't change. An object copies them
 * when it is created, so bindings need no signal to follow. The enamel of a category is looked up
 * with each call instead.
 */
#pragma once

#include <QtQml/qqmlregistration.h>

#include <QFont>
#include <QObject>

#include "screens/theme/palette.h"

/// The palette for QML, where it is reached as Theme.stage, Theme.light...
class ThemeColors : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QColor stage MEMBER m_stage CONSTANT)
    Q_PROPERTY(QColor floor MEMBER m_floor CONSTANT)
    Q_PROPERTY(QColor riser MEMBER m_riser CONSTANT)
    Q_PROPERTY(QColor edge MEMBER m_edge CONSTANT)
    Q_PROPERTY(QColor rule MEMBER m_rule CONSTANT)
    Q_PROPERTY(QColor light MEMBER m_light CONSTANT)
    Q_PROPERTY(QColor glow MEMBER m_glow CONSTANT)
    Q_PROPERTY(QColor text MEMBER m_text CONSTANT)
    Q_PROPERTY(QColor soft MEMBER m_soft CONSTANT)
    Q_PROPERTY(QColor faint MEMBER m_faint CONSTANT)
    Q_PROPERTY(QColor ink MEMBER m_ink CONSTANT)
    Q_PROPERTY(QColor rec MEMBER m_rec CONSTANT)
    Q_PROPERTY(QColor recFill MEMBER m_recFill CONSTANT)
    Q_PROPERTY(QColor good MEMBER m_good CONSTANT)
    Q_PROPERTY(QColor warn MEMBER m_warn CONSTANT)

public:
    // The substitution holds for the whole application, not just for this object.
    explicit ThemeColors(QObject* parent = nullptr) : QObject(parent) {
        // For names in scripts that the lettering lacks.
        QFont::insertSubstitution("League Spartan", "Inter");
    }

    /// Theme.enamel("STOMP").mid
    Q_INVOKABLE static Enamel enamel(const QString& category) { return enamelOf(category); }

private:
    // Properties need members to read, which constants in a namespace can't be. A new colour
    // therefore needs its constant in the palette, a member here and a property above. QColor
    // ignores the alpha of a plain QRgb and makes each of them opaque.
    QColor m_stage = palette::stage, m_floor = palette::floor, m_riser = palette::riser,
           m_edge = palette::edge, m_rule = palette::rule, m_light = palette::light,
           m_glow = palette::glow, m_text = palette::text, m_soft = palette::soft,
           m_faint = palette::faint, m_ink = palette::ink, m_rec = palette::rec,
           m_recFill = palette::recFill, m_good = palette::good, m_warn = palette::warn;
};
