namespace Vantry.Game;

public static class CurrencyPictures
{
    extension(CurrencyType currency)
    {
        /// <summary>The name of its picture.</summary>
        public string Picture => $"Item/Currency/{(int)currency}";
    }

    extension(Ui)
    {
        /// <summary>Stars that the player has, and pale ones for those still to come.</summary>
        public static LinearBox Stars(int reached, int count, float size = 34) => Ui.Marks(CurrencyType.Exp.Picture, reached, count, size);
    }
}
