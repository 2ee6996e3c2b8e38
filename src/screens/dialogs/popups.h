#pragma once

class QQuickWindow;

/// Closes menus, forms and questions as Escape does, each in its turn. Work that goes on stays.
void closePopups(const QQuickWindow& window);
