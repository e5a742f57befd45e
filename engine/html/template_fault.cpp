/*
 * Logs template faults as warnings that show the failure, any context, and the place's id and
 * markup; script runtime errors get a heading and take the same way.
 */
#include "engine/base/log.h"
#include "engine/html/page_part.h"

namespace qn {

void reportTemplateFault(const std::string& failure, const std::string& context, const TemplatePlace& place) {
  warning("{}{}{}\nWidget[#{}]:\n\n{}\n\n{}", failure, context.empty() ? "" : "\n", context, place.id, place.markup,
          std::string(36, '-'));
}

void reportRuntimeFault(const std::exception& failure, const std::string& context, const TemplatePlace& place) {
  reportTemplateFault("[Script runtime error]\nErro: " + std::string(failure.what()), context, place);
}

}  // namespace qn
