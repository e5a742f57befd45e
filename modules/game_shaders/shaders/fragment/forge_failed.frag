// It glows out.
vec4 paint() {
  vec4 color = picture();
  float light = dot(color.rgb, vec3(0.299, 0.587, 0.114));
  float ember = 0.5 + 0.5 * sin(time * 5.0 + texel.y * 0.35);
  return vec4(light * (vec3(0.42) + vec3(0.75, 0.15, 0.05) * ember), color.a);
}
