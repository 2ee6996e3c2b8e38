"""Finds the parts of a multipart/form-data body (RFC 7578) without copying them."""
import email


def parts(body, boundary):
    """Where each field's content lies in `body`, as a slice by the field's name."""
    if not boundary:
        raise ValueError("not a multipart form")
    delimiter = b"\r\n--" + boundary.encode()
    first = body.find(delimiter[2:])
    at, found = first + len(delimiter) - 2, {}
    for _ in range(100):
        if first >= 0 and body[at:at + 2] == b"--":
            return found
        head_end = body.find(b"\r\n\r\n", at, at + 8192)
        end = body.find(delimiter, head_end + 2)
        if min(first, head_end, end) < 0:
            break
        head = email.message_from_bytes(body[at:head_end].lstrip())
        found[head.get_param("name", header="Content-Disposition")] = slice(head_end + 4, end)
        at = end + len(delimiter)
    raise ValueError("the form is damaged")
