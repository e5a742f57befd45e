vec4 paint() {
  vec4 color = picture();
  return vec4(vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), color.a);
}
