namespace Duzu;

/// <summary>Experiments by the names that the server uses. Each stands in the folder of its feature.</summary>
public static partial class ExperimentNames;
