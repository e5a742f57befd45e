vec4 paint() {
  vec4 color = picture();
  float light = dot(color.rgb, vec3(0.299, 0.587, 0.114));
  return vec4(min(light * vec3(1.10, 0.94, 0.74), 1.0), color.a);
}
