#pragma once

#include <QPointer>
#include <QQuickItem>

/// Closes menus, forms and questions as Escape does, each in its turn. Work that goes on stays.
void closePopups(const QQuickWindow& window);

/// While this lives, what was open above the screen is out of sight and reach. Then it is back:
/// forms with what was typed, and messages of work that still goes on. Those of work that begins
/// meanwhile join it.
class PopupsAside {
public:
    explicit PopupsAside(const QQuickWindow& window);
    ~PopupsAside();
    PopupsAside(const PopupsAside&) = delete;
    PopupsAside& operator=(const PopupsAside&) = delete;

private:
    enum class Which { All, OfWork };
    void take(Which which);

    const QPointer<QQuickItem> m_overlay;
    const QPointer<QQuickItem> m_focused;
    QQuickItem m_hidden;
};
