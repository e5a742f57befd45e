// Letters of gold; what is drawn dark around them becomes bronze.
vec4 paint() {
  bool isShadow = max(tint.r, max(tint.g, tint.b)) < 0.1;
  vec3 gold = mix(vec3(1.0, 0.93, 0.62), vec3(0.95, 0.66, 0.16), (texel.y - part.y) / (part.w - part.y));
  return vec4(isShadow ? vec3(0.30, 0.16, 0.02) : gold, min(picture().a * 1.4, 1.0));
}
