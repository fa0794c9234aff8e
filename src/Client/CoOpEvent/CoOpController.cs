namespace Duzu;

public sealed partial class CoOpController : AbstractController<CoOpController>
{
    /// <summary>The key of the running event; empty without one.</summary>
    public string GetCurrentEventUniqueKey() => "";
}
