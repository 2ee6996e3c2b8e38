#pragma once

#include "core/formats/json.h"
#include "core/formats/xml.h"

// The older form of packs, in XML. It is translated to the JSON form and back.

/// Adds the element "SigPath" for the blocks of a chain.
void writeSigPathXml(const Json::Value& sigPath, XmlElement into);
Json::Value readSigPathXml(const XmlElement& sigPath);

/// Adds the element "Panel".
void writePanelXml(const Json::Value& panel, XmlElement into);
Json::Value readPanelXml(const XmlElement& panel);
