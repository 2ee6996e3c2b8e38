#pragma once

#include <QtQml/qqmlregistration.h>

#include <QVariantAnimation>

#include "screens/faces/FaceProvider.h"
#include "screens/theme/PaintedItem.h"

/// An effect's face as an item: enamel with its wave, or a case with its window. Names, dots and
/// controls lie on it.
class Face : public PaintedItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString key READ key WRITE setKey NOTIFY changed)
    Q_PROPERTY(QString category READ category WRITE setCategory NOTIFY changed)
    Q_PROPERTY(QString figure READ figure WRITE setFigure NOTIFY changed)
    /// The file of a picture that the player gave it; shown once it is read.
    Q_PROPERTY(QString picture READ picture WRITE setPicture NOTIFY changed)
    Q_PROPERTY(bool on READ isOn WRITE setOn NOTIFY changed)
    Q_PROPERTY(Form form READ form WRITE setForm NOTIFY changed)
    Q_PROPERTY(qreal radius READ radius WRITE setRadius NOTIFY changed)
    Q_PROPERTY(qreal lip READ lip WRITE setLip NOTIFY changed)
    Q_PROPERTY(qreal stringY READ stringY WRITE setStringY NOTIFY changed)
    Q_PROPERTY(qreal stringFrom READ stringFrom WRITE setStringFrom NOTIFY changed)
    Q_PROPERTY(qreal amplitude READ amplitude WRITE setAmplitude NOTIFY changed)
    Q_PROPERTY(qreal stringWidth READ stringWidth WRITE setStringWidth NOTIFY changed)
    Q_PROPERTY(int controls READ controls WRITE setControls NOTIFY changed)
    Q_PROPERTY(qreal headroom READ headroom WRITE setHeadroom NOTIFY changed)
    /// Milliseconds in which it cross-fades to the face of another effect; 0: changes at once.
    Q_PROPERTY(int fadeTime MEMBER m_fadeTime)
    /// The category's colours with the tint of this effect, for what lies on the face.
    Q_PROPERTY(Enamel enamel READ enamel NOTIFY changed)

public:
    enum Form { Tile, Panel, Window, Wave };
    Q_ENUM(Form)

    explicit Face(QQuickItem* parent = nullptr);
    void paint(QPainter* painter) override;

    // For what is no effect and has only a name.
    Q_INVOKABLE static QString categoryOfName(const QString& name);
    Q_INVOKABLE static QString figureOfName(const QString& name);

    Enamel enamel() const { return FaceProvider::enamel(m_request.key, m_request.category); }
    QString key() const { return m_request.key; }
    QString category() const { return m_request.category; }
    QString figure() const { return wordOf(m_request.figure); }
    QString picture() const { return m_picture; }
    bool isOn() const { return m_request.on; }
    Form form() const { return static_cast<Form>(m_request.form); }
    qreal radius() const { return m_request.radius; }
    qreal lip() const { return m_request.lip; }
    qreal stringY() const { return m_request.stringY; }
    qreal stringFrom() const { return m_request.stringFrom; }
    qreal amplitude() const { return m_request.amplitude; }
    qreal stringWidth() const { return m_request.stringWidth; }
    int controls() const { return m_request.controls; }
    qreal headroom() const { return m_request.headroom; }

    void setKey(const QString& to);
    void setCategory(const QString& to) { change(m_request.category, to); }
    void setFigure(const QString& to) { change(m_request.figure, figureNamed(qPrintable(to))); }
    void setPicture(const QString& to) { change(m_picture, to); }
    void setOn(bool to) { change(m_request.on, to); }
    void setForm(Form to) { change(m_request.form, static_cast<FaceRequest::Form>(to)); }
    void setRadius(qreal to) { change(m_request.radius, to); }
    void setLip(qreal to) { change(m_request.lip, to); }
    void setStringY(qreal to) { change(m_request.stringY, to); }
    void setStringFrom(qreal to) { change(m_request.stringFrom, to); }
    void setAmplitude(qreal to) { change(m_request.amplitude, to); }
    void setStringWidth(qreal to) { change(m_request.stringWidth, to); }
    void setControls(int to) { change(m_request.controls, to); }
    void setHeadroom(qreal to) { change(m_request.headroom, to); }

signals:
    void changed();

private:
    template <class T>
    void change(T& value, const T& to) {
        if (value == to) return;
        value = to;
        update();
        emit changed();
    }

    FaceRequest m_request;
    QString m_picture;
    int m_fadeTime = 0;
    QImage m_painted;  // last, if it fades
    QImage m_leaving;
    QVariantAnimation m_fade;
};
