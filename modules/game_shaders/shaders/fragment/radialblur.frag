// Everything flees from the middle.
vec4 paint() {
  vec2 away = texel - (part.xy + part.zw) * 0.5;
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 8; ++i) {
    vec4 color = pictureAt(texel - away * float(i) * 0.014);
    sum += vec4(color.rgb * color.a, color.a);
  }
  return vec4(sum.rgb / max(sum.a, 0.001), sum.a / 8.0);
}
