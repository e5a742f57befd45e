// The black shape of what is not known yet.
vec4 paint() { return vec4(vec3(0.0), picture().a); }
