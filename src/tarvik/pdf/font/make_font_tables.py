"""Prints the C++ tables of what PDF readers know of fonts without being told: the texts of glyph names, the standard
encodings, and the widths of the 14 standard fonts. They come from Debian's fonttools and fonts-urw-base35, whose fonts
have the widths of the original ones."""

import pathlib

from fontTools import agl
from fontTools.encodings.StandardEncoding import StandardEncoding

FONTS = pathlib.Path("/usr/share/fonts/type1/urw-base35")
FILES = {
    "Courier": "NimbusMonoPS-Regular", "Courier-Bold": "NimbusMonoPS-Bold",
    "Courier-BoldOblique": "NimbusMonoPS-BoldItalic", "Courier-Oblique": "NimbusMonoPS-Italic",
    "Helvetica": "NimbusSans-Regular", "Helvetica-Bold": "NimbusSans-Bold",
    "Helvetica-BoldOblique": "NimbusSans-BoldItalic", "Helvetica-Oblique": "NimbusSans-Italic",
    "Symbol": "StandardSymbolsPS", "Times-Bold": "NimbusRoman-Bold", "Times-BoldItalic": "NimbusRoman-BoldItalic",
    "Times-Italic": "NimbusRoman-Italic", "Times-Roman": "NimbusRoman-Regular", "ZapfDingbats": "D050000L",
}
# How far letters reach above and below the line, which those files don't tell.
HEIGHTS = {"Courier": (629, -157), "Helvetica": (718, -207), "Symbol": (1010, -293), "Times": (683, -217),
           "ZapfDingbats": (820, -143)}
# Names that TeX's fonts brought, and one that is older than its character.
MORE_TEXTS = dict(entry.split(":") for entry in """
dotlessj:ȷ suppress:̵ visiblespace:␣ csquotedblleft:„ csquotedblright:“ tie:͡ vector:⃗ permil:‰ dh:đ cwm:\u034f hatwider:\u0302 hatwidest:\u0302 tildewider:\u0303 tildewidest:\u0303
angbracketleft:⟨ angbracketright:⟩ ceilingleft:⌈ ceilingright:⌉ floorleft:⌊ floorright:⌋ bardbl:∥ prime:′ star:⋆
circlecopyrt:◯ circleminus:⊖ circledot:⊙ circledivide:⊘ diamondmath:⋄ negationslash:̸ wreathproduct:≀
epsilon1:ϵ pi1:ϖ rho1:ϱ sigma1:ς theta1:ϑ phi1:ϕ lscript:ℓ Ifractur:ℑ Rfractur:ℜ flat:♭ natural:♮ sharp:♯
lessmuch:≪ greatermuch:≫ similarequal:≃ equivasymptotic:≍ precedes:≺ follows:≻ precedesequal:⪯ followsequal:⪰
triangle:△ triangleinv:▽ triangleleft:◁ triangleright:▷ turnstileleft:⊢ turnstileright:⊣ latticetop:⊤ perpendicular:⊥
mapsto:﻿ owner:∋ coproduct:∐ unionsq:⊔ intersectionsq:⊓ unionmulti:⊎ subsetsqequal:⊑ supersetsqequal:⊒
integral:∫ contintegral:∮ summation:∑ product:∏ union:⋃ intersection:⋂ logicalor:⋁ logicaland:⋀ circleplus:⨁
circlemultiply:⨂ arrownortheast:↗ arrowsoutheast:↘ arrowsouthwest:↙ arrownorthwest:↖ arrowbothv:↕ arrowdblbothv:⇕
arrowlefttophalf:↼ arrowleftbothalf:↽ arrowrighttophalf:⇀ arrowrightbothalf:⇁ arrowhookleft:﻿ arrowhookright:﻿
slurabove:⌢ slurbelow:⌣ vextendsingle:│ vextenddouble:‖ hatwide:̂ tildewide:̃ parallelshort:∥
bracehtipdownleft:﻿ bracehtipdownright:﻿ bracehtipupleft:﻿ bracehtipupright:﻿ arrowvertexdbl:‖
square:□ squaresolid:■ squaresmallsolid:▪ triangledownsld:▼ trianglesolid:▲ trianglerightsld:▶ triangleleftsld:◀
star5:★ check:✓ maltesecross:✠ circleR:® circleS:Ⓢ planckover2pi:ℏ planckover2pi1:ℏ
""".split())


def text_of(name, of_dingbats=False):
    return MORE_TEXTS.get(name) or agl.toUnicode(name, isZapfDingbats=of_dingbats)


def glyph_names():
    names = {name: text_of(name) for name in {*agl.AGL2UV, *agl.LEGACY_AGL2UV, *MORE_TEXTS}}
    dingbats = {f"a{number}": text_of(f"a{number}", True) for number in range(1, 207)}
    return {name: text for name, text in (dingbats | names).items() if text}


def glyphs_of(font):
    """(code or -1, width, name) of each glyph."""
    for line in (FONTS / f"{FILES[font]}.afm").read_text("latin-1").splitlines():
        if line.startswith("C "):
            fields = dict(field.split(maxsplit=1) for field in line.split(" ; ") if " " in field.strip())
            yield int(fields["C"]), int(fields["WX"]), fields["N"].strip()


def quoted(text):
    return '"' + "".join(f"\\{byte:03o}" if byte < 32 or byte > 126 or chr(byte) in '"\\?' else chr(byte)
                         for byte in text.encode()) + '"'


def print_list(declaration, items, per_line=8):
    print(f"{declaration} = {{")
    for start in range(0, len(items), per_line):
        print(",".join(items[start:start + per_line]) + ",")
    print("};")


def print_encoding(name, texts):
    print_list(f"const char16_t {name}[256]", [hex(ord(text)) if len(text) == 1 else "0" for text in texts], 32)


def from_codec(codec, changes):
    texts = [bytes([code]).decode(codec, "replace") if code >= 32 else "" for code in range(256)]
    texts = ["" if text in ("\ufffd", "\x7f") else text for text in texts]
    for code, text in changes.items():
        texts[code] = text
    return texts


def builtin_encoding(font, names):
    texts = [""] * 256
    for code, _, name in glyphs_of(font):
        if code >= 0:
            texts[code] = names.get(name, "")
    return texts


def main():
    names = glyph_names()
    print('#include "tarvik/pdf/font/font_tables.h"\n\nnamespace tarvik::pdf {\n')
    print_list("const GlyphName GLYPH_NAMES[]", [f"{{{quoted(name)}, {quoted(names[name])}}}" for name in sorted(names)])
    print("const std::size_t GLYPH_NAME_COUNT = std::size(GLYPH_NAMES);")

    print_encoding("STANDARD_ENCODING", [names.get(name, "") for name in StandardEncoding])
    print_encoding("MAC_ROMAN_ENCODING", from_codec("mac_roman", {0xCA: " ", 0xDB: "\u00a4", 0xF0: ""}))
    unused = {code: "•" for code in (0x7F, 0x81, 0x8D, 0x8F, 0x90, 0x9D)}
    print_encoding("WIN_ANSI_ENCODING", from_codec("cp1252", unused | {0xA0: " ", 0xAD: "-"}))
    print_encoding("SYMBOL_ENCODING", builtin_encoding("Symbol", names))
    print_encoding("DINGBATS_ENCODING", builtin_encoding("ZapfDingbats", names))

    for number, font in enumerate(FILES):
        widths = {names[name]: width for _, width, name in glyphs_of(font) if len(names.get(name, "")) == 1}
        print_list(f"static const GlyphWidth WIDTHS_{number}[]",
                   [f"{{{ord(text):#x},{widths[text]}}}" for text in sorted(widths)], 16)
    print("const StandardFont STANDARD_FONTS[14] = {")
    for number, font in enumerate(FILES):
        ascent, descent = HEIGHTS[font.split("-")[0]]
        print(f'{{"{font}", {ascent}, {descent}, WIDTHS_{number}}},')
    print("};\n\n}")


main()
