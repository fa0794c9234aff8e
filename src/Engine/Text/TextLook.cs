using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Outline and shadow of letters. Texts name one in a material tag; features register theirs.</summary>
public sealed record TextLook(float Outline = 0, SKColor OutlineColor = default, Vector2 ShadowOffset = default, SKColor ShadowColor = default)
{
    private static readonly Dictionary<string, TextLook> all_ = [];

    public static void Register(string name, TextLook look) => all_[name] = look;
    public static TextLook? Find(string name) => all_.GetValueOrDefault(name);
}
