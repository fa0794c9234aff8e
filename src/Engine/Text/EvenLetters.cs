using System.Collections;

namespace Engine;

/// <summary>Gives texts that stand side by side letters of one size: as large as all of them have room for.</summary>
public sealed class EvenLetters : Component
{
    private int seen_ = -1;

    /// <summary>The names of the objects whose labels get letters of one size.</summary>
    public string[] Labels { get; set; } = ["Label"];

    protected internal override void OnEnabled()
    {
        seen_ = -1;
        StartRoutine(Watch());
    }

    private IEnumerator Watch()
    {
        while (true)
        {
            // By then all have their places.
            yield return Wait.EndOfFrame;
            if (seen_ == Object.ChangedAt) continue;
            seen_ = Object.ChangedAt;
            // Numbers in badges have letters of their own.
            var labels = Object.GetComponentsInChildren<Label>()
                .Where(label => Labels.Contains(label.Object.Name) && label is { IsRunning: true, Text.Length: > 0 }
                    && label.Object.GetComponentInParent<ReddotNotif>() == null).ToList();
            var size = labels.Count > 0 ? labels.Min(label => label.OwnSize) : 0;
            foreach (var label in labels) label.LargestSize = size;
        }
    }
}
