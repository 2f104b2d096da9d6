/** The first heading of a page whose name stands in its window's frame alone. */
export const WindowName = () => document.title && <h1 className="visually-hidden">{document.title}</h1>;
