// The world sways and changes its colours.
vec4 paint() {
  vec2 at = (texel - part.xy) / (part.w - part.y);
  vec2 sway = vec2(sin(at.y * 11.0 + time * 2.2), cos(at.x * 9.0 + time * 1.7)) * (part.w - part.y) / 70.0;
  vec4 color = pictureAt(texel + sway);
  vec3 other = vec3(pictureAt(texel + sway * 1.8).g, color.b, color.r);
  return vec4(mix(color.rgb, other, 0.5 + 0.4 * sin(time * 1.1)), color.a);
}
