namespace Duzu;

/// <summary>A figure in somebody's profile. What players may not know yet stands out at first.</summary>
public sealed class ProfileMetaInfoHighlight : Component
{
    public bool CanShowHighlight { get; set; }

    public void SetHighlight(bool isHighLighted) => GetComponent<Looks>()!.Set("new", isHighLighted && CanShowHighlight);
}
