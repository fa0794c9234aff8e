/*
 * Draws shadows by putting shifted, recoloured copies of a graphic's vertices into its mesh.
 * ChangeMesh tags the vertices through the X of their normals: 1 for the graphic, -1 for a blurred
 * copy, 0 for a plain one. ChangeMaterial supplies the matching material, but only from the first
 * running shadow on the object. That shadow must also change the mesh before the others, as it
 * gives them the vertex count they work from.
 */
using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>
/// A soft shadow below a graphic. Of several on one object the first is blurred, the others are plain copies.
/// Corners are as round as a <see cref="CornerRounder"/> on the object says.
/// </summary>
public sealed class UIDropShadow : GraphicEffect, IMeshEffect, IMaterialEffect
{
    internal const string ShadowBlur = "_ShadowBlur", OriginalHalfSize = "_OriginalHalfSize", OriginalRadii = "_OriginalRadii",
        ShadowHalfSize = "_ShadowHalfSize", ShadowRadii = "_ShadowRadii";

    private float m_OffsetX, m_OffsetY = -8, m_Spread, m_Blur = 8;
    private SKColor m_ShadowColor = SKColors.Black.WithAlpha(89);
    private Material? m_RuntimeMaterial;
    private int m_GraphicVertexCount;

    public float offsetX { get => m_OffsetX; set => Set(ref m_OffsetX, value); }
    /// <summary>How far the shadow is moved upwards.</summary>
    public float offsetY { get => m_OffsetY; set => Set(ref m_OffsetY, value); }
    /// <summary>By how much the shadow is larger on every side.</summary>
    public float spread { get => m_Spread; set => Set(ref m_Spread, value); }
    /// <summary>
    /// Negative values become 0, and at 0 even the first shadow is tagged as a plain copy.
    /// </summary>
    public float blur { get => m_Blur; set => Set(ref m_Blur, Math.Max(0, value)); }
    public SKColor shadowColor { get => m_ShadowColor; set => Set(ref m_ShadowColor, value); }

    /// <summary>
    /// A negative spread doesn't lessen the reach. The defaults give 8 + 0 + 2 * 8 = 24.
    /// </summary>
    protected override float Reach => Math.Max(Math.Abs(m_OffsetX), Math.Abs(m_OffsetY)) + Math.Max(0, m_Spread) + 2 * m_Blur;

    /// <summary>
    /// Stopped shadows are passed over, so the role moves to the next running one.
    /// </summary>
    private bool IsPrimaryActiveShadow() => Object.Components.OfType<UIDropShadow>().FirstOrDefault(shadow => shadow.IsRunning) == this;

    private float GetShadowTag() => IsPrimaryActiveShadow() && m_Blur > 0 ? -1 : 0;

    public void ChangeMesh(VertexList mesh)
    {
        if (!IsRunning || mesh.Count == 0) return;
        var vertices = ShadowCopies.Read(mesh);
        // Only now does the mesh hold the graphic alone. With 6 vertices each shadow notes 6; a
        // later one that finds 12 starts at 6 and so doesn't copy the first shadow.
        if (IsPrimaryActiveShadow())
            foreach (var shadow in Object.Components.OfType<UIDropShadow>()) shadow.m_GraphicVertexCount = vertices.Count;
        // What lies before them are other shadows.
        var start = vertices.Count - m_GraphicVertexCount;
        for (var i = start; i < vertices.Count; i++) vertices[i] = vertices[i] with { Normal = Vector3.UnitX };
        var (centre, tag) = (Frame.Box.Center, GetShadowTag());
        ShadowCopies.ApplyShadowZeroAlloc(vertices, start, vertex => vertex with
        {
            Position = vertex.Position + ShadowCopies.GetSpreadOffset(vertex.Position, centre, m_Spread) + new Vector3(m_OffsetX, m_OffsetY, 0),
            Normal = new(tag, 0, 0),
            Color = ShadowCopies.ApplyShadowColor(vertex.Color, m_ShadowColor),
        });
        ShadowCopies.Write(mesh);
    }

    public Material? ChangeMaterial(Material? material)
    {
        if (!IsRunning || !IsPrimaryActiveShadow())
        {
            // A shadow that loses the first place drops its copy, and makes a new one if it
            // becomes first again.
            m_RuntimeMaterial = null;
            return material;
        }
        m_RuntimeMaterial ??= SurfaceMaterials.DropShadow.Copy();
        UpdateMaterialProperties(m_RuntimeMaterial, GetComponent<CornerRounder>()?.Radii ?? default);
        return m_RuntimeMaterial;
    }

    private void UpdateMaterialProperties(Material material, Vector4 radii)
    {
        // At least 1 each way, as a negative spread could bring the size to zero or below. A 100
        // by 40 frame with spread 4 gives 108 by 48, stored as halves.
        var (size, shadow) = (Vector2.Max(Frame.Size, Vector2.One), Vector2.Max(Frame.Size + new Vector2(2 * m_Spread), Vector2.One));
        material.Set(ShadowBlur, m_Blur).Set(OriginalHalfSize, size / 2).Set(OriginalRadii, radii.Normalize(size)).Set(ShadowHalfSize, shadow / 2)
            .Set(ShadowRadii, radii.Normalize(shadow, m_Spread));
    }
}
