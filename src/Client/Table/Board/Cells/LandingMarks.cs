namespace Duzu;

/// <summary>Shows where the pawns that may move would go: dots along the way, and a frame where it ends.</summary>
public sealed class LandingMarks : Component
{
    [Bound] private Shape Dot = null!;
    [Bound] private Picture Landing = null!;
    [Bound] private Shape Ripple = null!;
    [Bound] private SceneObject Marks = null!;

    /// <summary>The cells on which pawns that may move now would land.</summary>
    public List<DuzuCell> Ends { get; } = [];

    public void Add(IReadOnlyList<DuzuCell> way, string colourName)
    {
        // Yellow is too faint on cream, and so is cream on yellow.
        var onYellow = ViewValues.Color("yellowLip");
        var colour = colourName == "yellow" ? onYellow : ViewValues.Color(colourName);
        if (way.Count > 0) Ends.Add(way[^1]);
        for (var i = 0; i < way.Count; i++)
        {
            Graphic mark = i < way.Count - 1 ? Views.Copy(Dot, Marks) : Views.Copy(Landing, Marks);
            mark.Frame.Position = way[i].Frame.Position;
            mark.Color = PlayerColours.NameOf(way[i].savedCellColor) switch { "" => colour, "yellow" => onYellow, _ => ViewValues.Color("cream") };
            if (mark is Picture) mark.Frame.Size = new(way[i].Frame.Height);
            mark.Frame.Scale = new(.4f);
            mark.Frame.Scale(1, .14f).Delay(.03f * i).Ease(Ease.OutBack);
        }
    }

    /// <summary>Marks that a pawn stands where nobody can capture it.</summary>
    public void Reassure(DuzuCell cell)
    {
        var ripple = Views.Copy(Ripple, Object);
        ripple.Frame.Position = cell.Frame.Position;
        ripple.Frame.Scale = new(.5f);
        ripple.Frame.Scale(1.6f, .5f).Ease(Ease.OutQuad);
        ripple.Fade(0, .5f).Ease(Ease.InQuad).OnComplete(ripple.Object.Destroy).CompleteWhenStopped();
    }

    public void Clear()
    {
        Ends.Clear();
        foreach (var mark in Marks.Children.ToArray()) mark.DestroyNow();
    }
}
