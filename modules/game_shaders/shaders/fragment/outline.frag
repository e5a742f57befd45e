// A golden line around the figure, but not around its shadow.
vec4 paint() {
  vec4 color = picture();
  float near = 0.0;
  for (int i = 0; i < 8; ++i) {
    float angle = float(i) * 0.7854;
    near = max(near, smoothstep(0.5, 0.9, pictureAt(texel + vec2(cos(angle), sin(angle)) * 1.3).a));
  }
  return color.a > 0.5 ? color : mix(color, vec4(1.0, 0.84, 0.35, tint.a), near);
}
