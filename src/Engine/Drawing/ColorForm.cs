/*
 * Gives Records, once when the module is initialized, the two functions that turn a colour into a
 * node with r, g, b and a, and such a node back into a colour.
 */
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Engine;

/// <summary>Colours in records: parts of 1, as designers' tools write them.</summary>
internal static class ColorForm
{
#pragma warning disable CA2255 // Before the first record that holds a colour: nobody has to think of it.
    [ModuleInitializer]
#pragma warning restore CA2255
    internal static void Add() => Records.AddForm(Write, Read);

    private static JSONNode Write(SKColor color)
    {
        // Dividing by 255f keeps the fraction: a byte of 51 is written as 0.2.
        var node = JSONNode.Object();
        (node["r"], node["g"], node["b"], node["a"]) = (color.Red / 255f, color.Green / 255f, color.Blue / 255f, color.Alpha / 255f);
        return node;
    }

    private static SKColor Read(JSONNode node) => (SKColor)new SKColorF(node["r"].Float, node["g"].Float, node["b"].Float, node["a"].Float);
}
