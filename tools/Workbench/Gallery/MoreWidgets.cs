namespace Vantry.Workbench;

internal static partial class Gallery
{
    /// <summary>Pictures, lists, draggable nodes, and nodes above all others.</summary>
    [Page("more")]
    private static void MoreWidgets()
    {
        Display.Background = Theme.GrassA;
        string[] items = [.. SpriteNamesIn("Item/").Where(static (_, index) => index % 7 == 0)];
        var list = new ListView(() => new Slot(), Bind) { CellSize = new System.Numerics.Vector2(110, 108), Columns = 0 }.Sized(0, 270);
        var found = Ui.Button("Look here", Theme.Buy).Sized(190, 60);
        var dotted = Ui.Button("News", Theme.Calm).Sized(136, 56).With(new RedDot().AtAnchor(1, 1, 6, 6));
        Roots.UI.Add(
            Ui.Window(
                    "More",
                    702,
                    770,
                    Ui.Column(
                        Ui.Row([
                            .. Enum.GetValues<FillMethod>().Select(Part),
                            new Image(Sprites.Get(items[1])) { IsGray = true }.Sized(100),
                        ]),
                        new PaoMaDengText(
                            "A line that is too long for its window passes through it, again and again, until everybody has read it."
                        ).Sized(0, 40),
                        Ui.Row(
                            new DropSlot(items[2]).Sized(110, 108),
                            new DropSlot(null).Sized(110, 108),
                            Ui.Text("Drag it over", Role.Soft)
                        ),
                        list,
                        Ui.Row(dotted, Ui.Spacer(), found)
                    )
                )
                .AtAnchor(0.5f, 0.5f)
        );
        list.SetCount(200);
        LayoutBox.Refresh(Roots.UI);
        var mask = Roots.UI.Add(new HoleMask().Stretched());
        mask.ShowHoleAround(found);
        found.Clicked += () => mask.ActiveSelf = !mask.ActiveSelf;

        Image Part(FillMethod fill) => new Image(Sprites.Get(items[1])) { Fill = fill, FillAmount = 0.6f }.Sized(100);

        void Bind(UINode cell, int index)
        {
            var slot = (Slot)cell;
            slot.Picture.Sprite = Sprites.Get(items[index % items.Length]);
            slot.Quality = index % 5;
            slot.Count = $"{index}";
        }
    }

    /// <summary>A slot whose picture can be dragged into another one.</summary>
    private sealed class DropSlot(string? picture) : Slot(picture == null ? null : Sprites.Get(picture), 1)
    {
        protected override bool HandlesDrag(PointerEvent e) => Picture.Sprite != null;

        // The picture is above all other nodes while it is dragged.
        protected override void OnDragStart(PointerEvent e) => Picture.SetParent(Roots.UI);

        protected override void OnDrag(PointerEvent e) => Picture.LocalPosition += new System.Numerics.Vector3(e.Delta, 0);

        protected override void OnDragEnd(PointerEvent e)
        {
            Picture.SetParent(this, keepWorldPose: false);
            OnMoved();
        }

        protected override bool OnDrop(PointerEvent e, UINode dragged)
        {
            if (dragged is not DropSlot from || from == this)
            {
                return false;
            }

            (Picture.Sprite, from.Picture.Sprite) = (from.Picture.Sprite, Picture.Sprite);
            return true;
        }
    }
}
