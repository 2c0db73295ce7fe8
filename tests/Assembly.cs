// The engine's world is one per process, like the program's own, so tests take turns.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
