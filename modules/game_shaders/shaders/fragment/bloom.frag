// What is bright shines on its surroundings.
vec4 paint() {
  vec4 color = picture();
  float reach = (part.w - part.y) / 150.0;
  vec3 shine = vec3(0.0);
  for (int i = 0; i < 12; ++i) {
    float angle = float(i) * 2.399963;
    vec2 away = vec2(cos(angle), sin(angle)) * reach * sqrt(float(i) + 1.0);
    shine += max(pictureAt(texel + away).rgb - 0.6, 0.0);
  }
  return vec4(color.rgb + shine * 0.1 * (1.0 - color.rgb), color.a);  // what is bright itself keeps its lines
}
