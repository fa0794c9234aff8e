using SkiaSharp;

namespace Engine;

/// <summary>Changes the vertices of the graphic on its object. Effects run in the order of the components, enabled or not.</summary>
public interface IMeshEffect
{
    void ChangeMesh(VertexList mesh);
}

/// <summary>Replaces the material of the graphic on its object, or leaves the given one.</summary>
public interface IMaterialEffect
{
    Material? ChangeMaterial(Material? material);
}

/// <summary>Base of all effects on a graphic: has the graphic drawn anew when the effect is switched on or off.</summary>
public abstract class GraphicEffect : Component
{
    /// <summary>The graphic on the same object, or null.</summary>
    protected Graphic? Graphic => Object.GetComponent<Graphic>();

    protected internal override void OnEnabled() => Refresh();
    protected internal override void OnDisabled() => Refresh();

    /// <summary>How far the effect draws beyond the graphic.</summary>
    protected internal virtual float Reach => 0;

    /// <summary>Has vertices and material asked for again before the next picture.</summary>
    protected void Refresh() => Graphic?.UseEffects();

    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Refresh();
    }
}

/// <summary>The vertices of a graphic that has effects or a material, and their way onto the canvas.</summary>
internal sealed class GraphicMesh(Graphic graphic)
{
    private readonly VertexList mesh_ = new();

    public float Reach
    {
        get
        {
            var reach = 0f;
            var components = graphic.Object.Components;
            for (var i = 0; i < components.Count; i++)
                if (components[i] is GraphicEffect { IsRunning: true } effect) reach = Math.Max(reach, effect.Reach);
            return reach;
        }
    }

    public void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        mesh_.Clear();
        mesh_.AddBox(new(rect.Left, -rect.Bottom, rect.Width, rect.Height), graphic.Color);
        var material = graphic.Material;
        foreach (var component in graphic.Object.Components)
        {
            if (component is IMeshEffect effect) effect.ChangeMesh(mesh_);
            if (component is IMaterialEffect other) material = other.ChangeMaterial(material);
        }
        if (material != null) material.Painter(new MaterialPainting(canvas, graphic, material, mesh_, rect, opacity));
        else if (HasOwnColours()) DrawColoured(canvas, rect, opacity);
        else graphic.Draw(canvas, rect, opacity);
    }

    private bool HasOwnColours()
    {
        for (var i = 0; i < mesh_.Count; i++)
            if (mesh_[i].Color != graphic.Color) return true;
        return false;
    }

    private void DrawColoured(SKCanvas canvas, SKRect rect, float opacity)
    {
        canvas.SaveLayer();
        graphic.DrawWhite(canvas, rect, opacity);
        using var colours = mesh_.ToSkia();
        using var paint = new SKPaint { BlendMode = SKBlendMode.Modulate };
        // Pixels that the edge only touches have a colour, too.
        canvas.Scale((rect.Width + 2) / Math.Max(1, rect.Width), (rect.Height + 2) / Math.Max(1, rect.Height), rect.MidX, rect.MidY);
        canvas.DrawVertices(colours, SKBlendMode.Dst, paint);
        canvas.Restore();
    }
}
