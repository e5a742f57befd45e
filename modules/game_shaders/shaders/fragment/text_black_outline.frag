vec4 paint() {
  vec4 color = picture();
  bool isShadow = max(tint.r, max(tint.g, tint.b)) < 0.1;
  return vec4(color.rgb, isShadow ? min(color.a * 2.0, 1.0) : color.a);
}
