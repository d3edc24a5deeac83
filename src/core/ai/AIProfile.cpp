#include "core/ai/AIProfile.hpp"

namespace cribbage {
void DataCondition::Fields(Archive& a) {
  DataDefinition::Fields(a);
  a("type", type), a("contextKey", contextKey), a("comparisonType", comparisonType), a("comparison", comparison);
  a("measure", measure), a("passOnAnyChild", passOnAnyChild), a("conditions", conditions);
}
void DataWeight::Fields(Archive& a) {
  DataDefinition::Fields(a);
  a("value", value), a("passOnAnyCondition", passOnAnyCondition), a("conditions", conditions), a("weights", weights);
  a("valueContextKey", valueContextKey), a("valueContextOperation", valueContextOperation);
  a("valueContextMeasure", valueContextMeasure);
}
void DataAIProfile::Fields(Archive& a) {
  DataDefinition::Fields(a);
  a("weightThreshold", weightThreshold), a("utility", utility), a("weightByEvent", weightByEvent);
}
}
