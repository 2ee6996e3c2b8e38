/*
 * Spaces units, writes kHz and true minus signs, then drops the minus before a plain zero:
 * "-0.0dB" becomes "0.0 dB".
 */
#include "app/withUnits.h"

#include <QRegularExpression>

QString withUnits(QString text) {
    static const QRegularExpression unit("(?<=\\d)(?=(dB|ms|[kK]?Hz|%|[LR]\\b))");
    static const QRegularExpression minus("(?<![\\w-])-(?=\\d)");
    static const QRegularExpression noMinus("−(?=0(\\.0+)?(?![\\d.]))");
    return text.replace(unit, " ").replace("KHz", "kHz").replace(minus, "−").remove(noMinus);
}
