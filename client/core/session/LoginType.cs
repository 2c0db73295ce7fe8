namespace Source.Core.Data;

/// <summary>How the player signed in last; a lost session is renewed the same way.</summary>
public enum LoginType { Device, Email, Facebook, Google, Apple, MigrationToken }
