// What gives its strength away: it fades to blue and back.
vec4 paint() {
  vec4 color = picture();
  float light = dot(color.rgb, vec3(0.299, 0.587, 0.114));
  float given = 0.55 + 0.25 * sin(time * 3.0);
  return vec4(mix(color.rgb, light * vec3(0.55, 0.85, 1.35), given), color.a * (1.05 - given * 0.4));
}
