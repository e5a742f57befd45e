// The dark around the letters becomes a light that breathes.
vec4 paint() {
  vec4 color = picture();
  bool isShadow = max(tint.r, max(tint.g, tint.b)) < 0.1;
  return isShadow ? vec4(0.55, 0.85, 1.0, color.a * (0.6 + 0.25 * sin(time * 3.0))) : color;
}
