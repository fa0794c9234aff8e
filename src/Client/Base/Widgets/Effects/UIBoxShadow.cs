using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>How the shadow inside a box is spread.</summary>
public enum InnerShadowMode { AllSides, Directional, CustomSides }

public enum ShadowShapeMode
{
    RoundedRect,
    /// <summary>The outline of what the graphic shows.</summary>
    SpriteAlphaApprox,
}

/// <summary>
/// Two shadows of a box: one that it casts, and one within. Corners are as round as a <see cref="CornerRounder"/> on the object says.
/// What belongs to the inner one lies in a row of a table that all boxes share.
/// </summary>
public sealed class UIBoxShadow : GraphicEffect, IMeshEffect, IMaterialEffect
{
    private const int ConfigColumns = 6;
    /// <summary>The marks by which vertices say which shadow they belong to.</summary>
    internal const float OwnTag = 1, BlurredTag = -1, HardTag = -.75f;

    private static readonly RowPool<Vector4> s_ConfigTexture = new(ConfigColumns, default, "[UIBoxShadow] Ran out of config rows. Reusing row 0.");

    private int m_ConfigRow = RowPool<Vector4>.InvalidRow;
    private bool m_DropShadowEnabled = true, m_InnerShadowEnabled = true;
    private float m_DropOffsetX, m_DropOffsetY = -8, m_DropSpread, m_DropBlur = 8, m_InnerBlur = 12, m_InnerSpread, m_ShapeAlphaThreshold = .01f;
    private SKColor m_DropShadowColor = SKColors.Black.WithAlpha(89), m_InnerShadowColor = SKColors.Black.WithAlpha(128);
    private InnerShadowMode m_InnerMode;
    private Vector2 m_InnerOffset = new(0, -5);
    private Vector4 m_InnerSides = Vector4.One;
    private ShadowShapeMode m_ShadowShape;

    public bool dropShadowEnabled { get => m_DropShadowEnabled; set => Set(ref m_DropShadowEnabled, value); }
    public float dropOffsetX { get => m_DropOffsetX; set => Set(ref m_DropOffsetX, value); }
    /// <summary>How far the shadow is moved upwards.</summary>
    public float dropOffsetY { get => m_DropOffsetY; set => Set(ref m_DropOffsetY, value); }
    /// <summary>By how much the shadow is larger on every side.</summary>
    public float dropSpread { get => m_DropSpread; set => Set(ref m_DropSpread, value); }
    public float dropBlur { get => m_DropBlur; set => Set(ref m_DropBlur, Math.Max(0, value)); }
    public SKColor dropShadowColor { get => m_DropShadowColor; set => Set(ref m_DropShadowColor, value); }
    public bool innerShadowEnabled { get => m_InnerShadowEnabled; set => Set(ref m_InnerShadowEnabled, value); }
    public SKColor innerShadowColor { get => m_InnerShadowColor; set => Set(ref m_InnerShadowColor, value); }
    public float innerBlur { get => m_InnerBlur; set => Set(ref m_InnerBlur, Math.Max(0, value)); }
    public float innerSpread { get => m_InnerSpread; set => Set(ref m_InnerSpread, Math.Max(0, value)); }
    public InnerShadowMode innerMode { get => m_InnerMode; set => Set(ref m_InnerMode, value); }
    /// <summary>How far the light middle is moved, when the inner shadow has a direction: the shadow lies on the opposite side.</summary>
    public Vector2 innerOffset { get => m_InnerOffset; set => Set(ref m_InnerOffset, value); }
    /// <summary>How much of the inner shadow each side has: left, top, right, bottom.</summary>
    public Vector4 innerSides { get => m_InnerSides; set => Set(ref m_InnerSides, value); }
    public ShadowShapeMode shadowShape { get => m_ShadowShape; set => Set(ref m_ShadowShape, value); }
    public float shapeAlphaThreshold { get => m_ShapeAlphaThreshold; set => Set(ref m_ShapeAlphaThreshold, Math.Clamp(value, 0, 1)); }

    protected override float Reach =>
        m_DropShadowEnabled ? Math.Max(Math.Abs(m_DropOffsetX), Math.Abs(m_DropOffsetY)) + Math.Max(0, m_DropSpread) + 2 * m_DropBlur : 0;

    internal static Vector4[] Row(int row) => s_ConfigTexture[row];

    /// <summary>Whether the shadow follows the picture's own outline; only pictures have one.</summary>
    private bool IsShapeAlphaActive() => m_ShadowShape == ShadowShapeMode.SpriteAlphaApprox && Graphic is Picture { Art.Length: > 0 };

    protected override void OnEnabled()
    {
        if (m_ConfigRow == RowPool<Vector4>.InvalidRow) m_ConfigRow = s_ConfigTexture.AcquireRow();
        base.OnEnabled();
    }

    protected override void OnDisabled()
    {
        s_ConfigTexture.ReleaseRow(ref m_ConfigRow);
        base.OnDisabled();
    }

    private void UploadConfigRow()
    {
        var (row, color, sides) = (s_ConfigTexture[m_ConfigRow], (SKColorF)m_InnerShadowColor, Vector4.Clamp(m_InnerSides, Vector4.Zero, Vector4.One));
        row[0] = new(color.Red, color.Green, color.Blue, color.Alpha);
        row[1] = new(m_InnerBlur, m_InnerSpread, (int)m_InnerMode, m_InnerShadowEnabled ? 1 : 0);
        row[2] = new(m_InnerOffset, sides.X, sides.Y);
        row[3] = new(sides.Z, sides.W, IsShapeAlphaActive() ? 1 : 0, m_ShapeAlphaThreshold);
        // The whole picture: none of ours is part of a larger one.
        row[4] = new(0, 0, 1, 1);
        row[5] = new(m_DropSpread, 0, 0, 0);
    }

    private Vertex SetBoxData(Vertex vertex, Vector2 size, Vector4 radii, float tag, float blur) => vertex with
    {
        Uv0 = vertex.Uv0 with { Z = tag, W = m_ConfigRow },
        Uv1 = new(size / 2, radii.X, radii.Y),
        Uv2 = new(radii.Z, radii.W, tag < -.5f ? 0 : vertex.Uv2.Z, blur),
    };

    public void ChangeMesh(VertexList mesh)
    {
        if (!IsRunning || mesh.Count == 0) return;
        UploadConfigRow();
        var vertices = ShadowCopies.Read(mesh);
        var (box, radii) = (Frame.Box, GetComponent<CornerRounder>()?.Radii ?? default);
        var size = Vector2.Max(box.Size, Vector2.One);
        var own = radii.Normalize(size);
        for (var i = 0; i < vertices.Count; i++) vertices[i] = SetBoxData(vertices[i], size, own, OwnTag, 0);
        if (m_DropShadowEnabled)
        {
            var isShape = IsShapeAlphaActive();
            var growth = m_DropSpread + (isShape ? m_DropBlur : 0);
            var shadow = Vector2.Max(box.Size + new Vector2(2 * growth), Vector2.One);
            var round = radii.Normalize(shadow, m_DropSpread);
            ShadowCopies.ApplyShadowZeroAlloc(vertices, 0, vertex => SetBoxData(vertex with
            {
                Position = vertex.Position + ShadowCopies.GetSpreadOffset(vertex.Position, box.Center, growth) + new Vector3(m_DropOffsetX, m_DropOffsetY, 0),
                Color = ShadowCopies.ApplyShadowColor(vertex.Color, m_DropShadowColor),
            }, isShape ? size : shadow, round, m_DropBlur > 0 ? BlurredTag : HardTag, m_DropBlur));
        }
        ShadowCopies.Write(mesh);
    }

    public Material? ChangeMaterial(Material? material) => IsRunning ? SurfaceMaterials.ForSurface(material) : material;
}
