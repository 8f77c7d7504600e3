/*
 * Builds, applies and multiplies 4 by 4 matrices stored row by row. Vectors stand on the right, so
 * a translation sits in m[3], m[7] and m[11], and a * b applies b first.
 */
#include "host/Gpu.h"

namespace host::gpu {

Matrix Matrix::Translation(float x, float y, float z) {
    return {{1, 0, 0, x, 0, 1, 0, y, 0, 0, 1, z, 0, 0, 0, 1}};
}

Matrix Matrix::Scaling(float x, float y, float z) {
    return {{x, 0, 0, 0, 0, y, 0, 0, 0, 0, z, 0, 0, 0, 0, 1}};
}

std::array<float, 3> Matrix::Apply(float x, float y, float z) const {
    // Translations and scalings give w = 1; the division matters for perspective.
    const float w = m[12] * x + m[13] * y + m[14] * z + m[15];
    return {(m[0] * x + m[1] * y + m[2] * z + m[3]) / w, (m[4] * x + m[5] * y + m[6] * z + m[7]) / w,
            (m[8] * x + m[9] * y + m[10] * z + m[11]) / w};
}

Matrix operator*(const Matrix& a, const Matrix& b) {
    Matrix product;
    for (int row = 0; row < 4; row++) {
        for (int column = 0; column < 4; column++) {
            float sum = 0;
            for (int i = 0; i < 4; i++)
                sum += a.At(row, i) * b.At(i, column);
            product.At(row, column) = sum;
        }
    }
    return product;
}

}  // namespace host::gpu
