namespace Duzu;

/// <summary>What the loading scene offers to steps. Its object is tagged "loadingComponentHolder".</summary>
public partial class LoadingComponentHolder : Component
{
    public float LoginProgress { get; set; }
}
