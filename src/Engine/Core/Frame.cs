using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>A rectangle of the canvas, y upwards. X and Y are its lower left corner.</summary>
public readonly record struct Box(float X, float Y, float Width, float Height)
{
    public float Right => X + Width;
    public float Top => Y + Height;
    public Vector2 Center => new(X + Width / 2, Y + Height / 2);
    public Vector2 Size => new(Width, Height);
    public bool Overlaps(Box other) => X < other.Right && other.X < Right && Y < other.Top && other.Y < Top;
    public bool Contains(Vector2 p) => p.X >= X && p.X <= Right && p.Y >= Y && p.Y <= Top;
}

/// <summary>
/// Where an object stands: a rectangle held to its parent's by anchors, as fractions of the parent's size. Units are canvas units and y grows
/// upwards; the world's origin is the middle of the screen. In a language that runs from right to left every frame stands mirrored in its parent.
/// Anchors, pivot, anchored position and rotation are given as for any other language; points, boxes and world coordinates are what is seen.
/// </summary>
public sealed class Frame(SceneObject owner)
{
    private Vector2 anchorMin_ = new(.5f), anchorMax_ = new(.5f), pivot_ = new(.5f);
    private Vector2 anchored_, sizeDelta_;
    private Vector2 scale_ = Vector2.One;
    private float rotation_, z_;
    private Vector2 tilt_;
    private Vector2 size_;
    private Matrix3x2 world_;
    private bool sizeValid_, worldValid_;

    public SceneObject Object => owner;
    public Frame? Parent => owner.Parent?.Frame;

    public Vector2 AnchorMin { get => anchorMin_; set { if (anchorMin_ != value) { anchorMin_ = value; Resized(); } } }
    public Vector2 AnchorMax { get => anchorMax_; set { if (anchorMax_ != value) { anchorMax_ = value; Resized(); } } }
    /// <summary>The point that is placed, scaled and turned about, as a fraction of the size.</summary>
    public Vector2 Pivot { get => pivot_; set { if (pivot_ != value) { pivot_ = value; Moved(); NotifyRect(); } } }
    /// <summary>The way from the anchor to the pivot.</summary>
    public Vector2 AnchoredPosition { get => anchored_; set { if (anchored_ != value) { anchored_ = value; Moved(); } } }
    public float X { get => anchored_.X; set => AnchoredPosition = anchored_ with { X = value }; }
    public float Y { get => anchored_.Y; set => AnchoredPosition = anchored_ with { Y = value }; }
    /// <summary>The size beyond what the anchors span; with equal anchors it is the size.</summary>
    public Vector2 SizeDelta { get => sizeDelta_; set { if (sizeDelta_ != value) { sizeDelta_ = value; Resized(); } } }
    public Vector2 Scale { get => scale_; set { if (scale_ != value) { scale_ = value; Moved(); } } }
    /// <summary>Degrees, counterclockwise.</summary>
    public float Rotation { get => rotation_; set { if (rotation_ != value) { rotation_ = value; Moved(); } } }
    /// <summary>Degrees about the x and y axes, drawn as foreshortening: for cards that flip.</summary>
    public Vector2 Tilt { get => tilt_; set { if (tilt_ != value) { tilt_ = value; Moved(); } } }
    /// <summary>The depth: where a canvas sorts by depth, objects with a smaller one are drawn in front.</summary>
    public float Z { get => z_; set { if (z_ != value) { z_ = value; Stage.Current.Redraw(); } } }

    /// <summary>Whether rows, columns and grids leave the frame where it is.</summary>
    public bool IsFree { get; set { field = value; owner.Parent?.LayoutChanged(); } }
    /// <summary>Whether rows, columns and grids keep the frame's width as it is, whatever its content asks for.</summary>
    public bool KeepsWidth { get; set { field = value; owner.LayoutChanged(); } }
    public bool KeepsHeight { get; set { field = value; owner.LayoutChanged(); } }

    /// <summary>
    /// Whether children are never mirrored, as in a board, a dial, or a picture made of parts. False mirrors them again, as in a menu beside the
    /// board; null does what the parent does.
    /// </summary>
    public bool? KeepsSides { get; set { field = value; if (Texts.RightToLeft) Turn(); } }

    /// <summary>Whether the children stand mirrored in a language that runs from right to left.</summary>
    private bool MirrorsChildren => !KeepsSides ?? Parent?.MirrorsChildren ?? true;
    /// <summary>Whether the frame stands mirrored in its parent.</summary>
    public bool IsMirrored => Texts.RightToLeft && (Parent?.MirrorsChildren ?? true);

    /// <summary>Brings this frame and all below it up to date when the language has begun to run the other way.</summary>
    internal void Turn()
    {
        worldValid_ = false;
        for (var i = 0; i < owner.Components.Count; i++) (owner.Components[i] as Graphic)?.Changed();
        NotifyRect();
        for (var i = 0; i < owner.Children.Count; i++) owner.Children[i].Frame.Turn();
    }

    private Vector2 SeenPivot => IsMirrored ? new(1 - pivot_.X, pivot_.Y) : pivot_;

    public Vector2 OffsetMin
    {
        get => anchored_ - sizeDelta_ * pivot_;
        set { var max = OffsetMax; SetOffsets(value, max); }
    }

    public Vector2 OffsetMax
    {
        get => anchored_ + sizeDelta_ * (Vector2.One - pivot_);
        set { var min = OffsetMin; SetOffsets(min, value); }
    }

    private void SetOffsets(Vector2 min, Vector2 max)
    {
        SizeDelta = max - min;
        AnchoredPosition = min + sizeDelta_ * pivot_;
    }

    /// <summary>Fills the parent, less the margins.</summary>
    public void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0)
    {
        AnchorMin = Vector2.Zero;
        AnchorMax = Vector2.One;
        SetOffsets(new(left, bottom), new(-right, -top));
    }

    public Vector2 Size
    {
        get
        {
            if (sizeValid_) return size_;
            size_ = ParentBox.Size * (anchorMax_ - anchorMin_) + sizeDelta_;
            sizeValid_ = true;
            return size_;
        }
        set => SizeDelta = value - ParentBox.Size * (anchorMax_ - anchorMin_);
    }

    public float Width { get => Size.X; set => Size = new(value, Size.Y); }
    public float Height { get => Size.Y; set => Size = new(Size.X, value); }

    /// <summary>This frame's rectangle, with the pivot at the origin and y upwards.</summary>
    public Box Box
    {
        get
        {
            var (size, pivot) = (Size, SeenPivot);
            return new(-pivot.X * size.X, -pivot.Y * size.Y, size.X, size.Y);
        }
    }

    private Box ParentBox => Parent?.Box ?? Stage.Current.ScreenBox;

    private Vector2 AnchorPoint
    {
        get
        {
            var parent = ParentBox;
            var at = anchorMin_ + (anchorMax_ - anchorMin_) * pivot_;
            if (IsMirrored) at.X = 1 - at.X;
            return new Vector2(parent.X, parent.Y) + parent.Size * at;
        }
    }

    /// <summary>The pivot, seen from the parent's pivot.</summary>
    public Vector2 LocalPosition { get => AnchorPoint + Seen(anchored_); set => AnchoredPosition = Seen(value - AnchorPoint); }

    /// <summary>Turns an offset as it was given into the one that is seen, or back: in a mirrored frame they differ.</summary>
    private Vector2 Seen(Vector2 way) => IsMirrored ? new(-way.X, way.Y) : way;

    /// <summary>Turns points relative to this frame's pivot into points of the world.</summary>
    public Matrix3x2 World
    {
        get
        {
            if (worldValid_) return world_;
            world_ = Local * (Parent?.World ?? Matrix3x2.Identity);
            worldValid_ = true;
            return world_;
        }
    }

    internal Matrix3x2 Local
    {
        get
        {
            var scale = scale_;
            if (tilt_ != default) scale *= new Vector2(MathF.Cos(tilt_.Y * MathF.PI / 180), MathF.Cos(tilt_.X * MathF.PI / 180));
            var place = LocalPosition;
            if (rotation_ == 0) return new Matrix3x2(scale.X, 0, 0, scale.Y, place.X, place.Y);
            return Matrix3x2.CreateScale(scale) * Matrix3x2.CreateRotation((IsMirrored ? -rotation_ : rotation_) * MathF.PI / 180)
                * Matrix3x2.CreateTranslation(place);
        }
    }

    public Vector2 Position
    {
        get => World.Translation;
        set => LocalPosition = Parent is { } parent ? parent.ToLocal(value) : value;
    }

    public Vector2 ToWorld(Vector2 local) => Vector2.Transform(local, World);
    public Vector2 ToLocal(Vector2 world) => Matrix3x2.Invert(World, out var inverse) ? Vector2.Transform(world, inverse) : Vector2.Zero;
    public bool Contains(Vector2 world) => Box.Contains(ToLocal(world));

    /// <summary>Lower left, upper left, upper right, lower right.</summary>
    public Vector2[] WorldCorners
    {
        get
        {
            var box = Box;
            return [ToWorld(new(box.X, box.Y)), ToWorld(new(box.X, box.Top)), ToWorld(new(box.Right, box.Top)), ToWorld(new(box.Right, box.Y))];
        }
    }

    /// <summary>The upright rectangle around this frame in the world.</summary>
    public Box WorldBounds
    {
        get
        {
            var corners = WorldCorners;
            var min = corners.Aggregate(Vector2.Min);
            var size = corners.Aggregate(Vector2.Max) - min;
            return new(min.X, min.Y, size.X, size.Y);
        }
    }

    internal (Vector2 Position, float Rotation, Vector2 Scale) WorldPlace
    {
        get
        {
            var m = World;
            var turn = MathF.Atan2(m.M12, m.M11);
            var width = new Vector2(m.M11, m.M12).Length();
            var height = width == 0 ? new Vector2(m.M21, m.M22).Length() : m.GetDeterminant() / width;
            return (m.Translation, turn * 180 / MathF.PI, new(width, height));
        }
        set
        {
            var parent = Parent?.WorldPlace ?? (default, 0, Vector2.One);
            Rotation = (value.Rotation - parent.Rotation) * (IsMirrored ? -1 : 1);
            Scale = new(parent.Scale.X == 0 ? 0 : value.Scale.X / parent.Scale.X, parent.Scale.Y == 0 ? 0 : value.Scale.Y / parent.Scale.Y);
            Position = value.Position;
        }
    }

    /// <summary>The rectangle to draw in: y downwards, the pivot at the origin.</summary>
    public SKRect DrawRect
    {
        get
        {
            var (size, pivot) = (Size, SeenPivot);
            return SKRect.Create(-pivot.X * size.X, -(1 - pivot.Y) * size.Y, size.X, size.Y);
        }
    }

    private void Resized()
    {
        ForgetSize();
        TellSize();
    }

    /// <summary>Forgets the size, also of all children that stretch with it: whoever hears of the change may ask for their sizes.</summary>
    private void ForgetSize()
    {
        if (!sizeValid_) return;
        sizeValid_ = false;
        for (var i = 0; i < owner.Children.Count; i++)
            if (owner.Children[i].Frame is var child && child.anchorMin_ != child.anchorMax_) child.ForgetSize();
    }

    private void TellSize()
    {
        Moved();
        NotifyRect();
        // By index, here and below: what hears of it may come and go, and a frame leaves no garbage.
        for (var i = 0; i < owner.Children.Count; i++) owner.Children[i].Frame.ParentResized();
    }

    private void ParentResized()
    {
        if (anchorMin_ != anchorMax_) { TellSize(); return; }
        Moved();
        // It may take its size from its parent's all the same.
        if (owner.GetComponent<AspectFitter>() != null) owner.LayoutChanged();
    }

    internal void ScreenResized()
    {
        // Whoever hears of it may ask how large others are now.
        Invalidate();
        ParentResized();
    }

    private void NotifyRect()
    {
        if (owner.IsActive) Stage.Current.Layout.MarkDirty(owner);
        for (var i = 0; i < owner.Components.Count; i++)
            if ((owner.Components[i].Uses & Hooks.RectChanged) != 0) owner.Components[i].HearRect();
    }

    private void Moved()
    {
        Forget();
        if (owner.IsActive) Stage.Current.Redraw();
    }

    private void Forget()
    {
        if (!worldValid_) return;
        worldValid_ = false;
        for (var i = 0; i < owner.Children.Count; i++) owner.Children[i].Frame.Forget();
    }

    /// <summary>Forgets what was worked out from the parent.</summary>
    internal void Invalidate()
    {
        sizeValid_ = worldValid_ = false;
        for (var i = 0; i < owner.Children.Count; i++) owner.Children[i].Frame.Invalidate();
    }
}
