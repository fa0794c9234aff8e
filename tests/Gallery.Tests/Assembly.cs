// The stage is one world per process.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
